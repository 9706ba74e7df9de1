import type { IconName } from '@/components/ui/Icon';

/** Records of a name that are never links. */
const DESCRIPTIONS = ['avatar', 'bio', 'location'];
const MAX_LINKS = 5;

const PROFILE_PAGES: Record<string, string> = {
  twitter: 'https://x.com/',
  github: 'https://github.com/',
  instagram: 'https://instagram.com/',
  linkedin: 'https://linkedin.com/in/',
  telegram: 'https://t.me/',
  youtube: 'https://youtube.com/@',
  tiktok: 'https://tiktok.com/@',
  reddit: 'https://reddit.com/u/',
  facebook: 'https://facebook.com/',
  discord: 'https://discord.com/users/',
};
const WEBSITES = ['url', 'website', 'homepage'];

export interface SocialLink {
  platform: string;
  url: string;
}

/** Finds the links among a name's records. */
export function socialLinksOf(records: Record<string, unknown> | undefined): SocialLink[] {
  return Object.entries(records ?? {})
    .filter(([platform]) => !DESCRIPTIONS.includes(platform))
    .map(([platform, value]) => ({
      platform,
      url: typeof value === 'string' ? buildSocialUrl(platform, value) : '',
    }))
    .filter(({ url }) => url)
    .slice(0, MAX_LINKS);
}

/** Returns an empty string if the record is not a link. */
export function buildSocialUrl(key: string, value: string): string {
  const text = value.trim();
  if (/^https?:\/\//i.test(text)) return text;
  const platform = key.toLowerCase();
  if (WEBSITES.includes(platform)) return text && `https://${text}`;
  const site = platform.replace(/^com\./, '');
  const page = Object.hasOwn(PROFILE_PAGES, site) && PROFILE_PAGES[site];
  const user = text.replace(/[^A-Za-z0-9._-]/g, '');
  return page && user ? page + user : '';
}

/** The first row with a word that is part of the platform's name applies. The default colour is that of texts. */
const ICONS: [words: string[], icon: IconName, color?: string][] = [
  [['twitter', 'x.com'], 'logo-x', '#1DA1F2'],
  [['discord'], 'logo-discord', '#5865F2'],
  [['telegram'], 'send', '#0088CC'],
  [['github'], 'logo-github'],
  [['linkedin'], 'logo-linkedin', '#0A66C2'],
  [['instagram'], 'logo-instagram', '#E4405F'],
  [['youtube'], 'logo-youtube', '#FF0000'],
  [['tiktok'], 'musical-notes', '#007AFF'],
  [['reddit'], 'logo-reddit', '#FF4500'],
  [['facebook'], 'logo-facebook', '#1877F2'],
  [['url', 'web', 'homepage'], 'globe', '#007AFF'],
  [[''], 'link', '#007AFF'],
];

export function getSocialIcon(platform: string): { icon: IconName; color?: string } {
  const name = platform.toLowerCase();
  const [, icon, color] = ICONS.find(([words]) => words.some((word) => name.includes(word)))!;
  return { icon, color };
}
