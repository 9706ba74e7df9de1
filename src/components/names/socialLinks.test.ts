/*
 * Checks how a name's records become links and icons, from single records to the filtered and
 * shortened list.
 */
import { buildSocialUrl, socialLinksOf, getSocialIcon } from './socialLinks';

// The first row is trimmed and then loses `@` and `!`. `constructor` is inherited by every plain
// object, so it would find a page if the lookup didn't ask for own keys.
test.each([
  ['twitter', ' @alice! ', 'https://x.com/alice'],
  ['com.GitHub', 'alice_b', 'https://github.com/alice_b'],
  ['linkedin', 'alice', 'https://linkedin.com/in/alice'],
  ['com.youtube', '@alice', 'https://youtube.com/@alice'],
  ['website', 'alice.example/me', 'https://alice.example/me'],
  ['homepage', 'https://alice.example', 'https://alice.example'],
  ['anything', 'http://alice.example', 'http://alice.example'],
  ['anything', 'alice', ''],
  ['constructor', 'alice', ''],
  ['url', 'javascript:alert(1)', 'https://javascript:alert(1)'],
  ['twitter', '@', ''],
])('the record %s %j leads to %j', (key, value, url) => {
  expect(buildSocialUrl(key, value)).toBe(url);
});

test('returns the first five records that are links', () => {
  // The first two are excluded by key, though they hold addresses. `pronouns` has no page,
  // `reddit` is blank and `broken` is no string. Six links remain, and the limit of five drops
  // `telegram`.
  const records = {
    avatar: 'https://a.example/1.png',
    bio: 'https://a.example',
    pronouns: 'they',
    reddit: ' ',
    twitter: 'a',
    github: 'b',
    broken: 5,
    discord: 'c',
    url: 'd.example',
    blog: 'https://e.example',
    telegram: 'f',
  };
  expect(socialLinksOf(records).map(({ platform }) => platform)).toEqual([
    'twitter',
    'github',
    'discord',
    'url',
    'blog',
  ]);
  expect(socialLinksOf(undefined)).toEqual([]);
});

test('chooses the icon by what the key contains', () => {
  expect(getSocialIcon('com.twitter')).toEqual({ icon: 'logo-x', color: '#1DA1F2' });
  // No word of the table is part of `blog`, so its last row applies.
  expect(getSocialIcon('blog')).toEqual({ icon: 'link', color: '#007AFF' });
});
