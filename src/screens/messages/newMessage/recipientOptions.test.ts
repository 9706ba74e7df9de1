import { person } from '~/devnet/people';
import { recipientOptions } from './recipientOptions';

const addressOf = (name: string) => person(name).address;
const numbered = (stem: string, count: number) =>
  Array.from({ length: count }, (_, i) => `${stem}${i}.zun`);
const friends = numbered('ann', 6).map((ilumoName) => ({
  ilumoName,
  address: addressOf(ilumoName),
}));
const found = (names: string[]) => names.map((name) => ({ name, address: addressOf(name) }));

it.each<[string, string[], (string | undefined)[]]>([
  ['', [], numbered('ann', 6)],
  ['ANN', [], numbered('ann', 5)],
  [addressOf('ann4.zun'), [], ['ann4.zun']],
  [addressOf('stranger'), [], [undefined]],
  ['ann', ['ann0.zun', 'anne.zun', 'anne.zun'], [...numbered('ann', 3), 'anne.zun']],
  ['ann', numbered('anna', 12), [...numbered('ann', 3), ...numbered('anna', 7)]],
])('offers the matches for "%s", case %#', (query, names, expected) => {
  expect(recipientOptions(query, friends, found(names)).map(({ name }) => name)).toEqual(expected);
});

it('recognises a friend by the address, also under another name', () => {
  const names = [{ name: 'other.zun', address: addressOf('ann5.zun') }];
  expect(recipientOptions('other', friends, names)).toMatchObject([{ isFriend: true }]);
});
