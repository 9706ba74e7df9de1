/*
 * Draws the profile card twice for the same address: first with the address alone, then with a
 * title and a profile passed in, whose long name and bio test how the card copes with little
 * space.
 */
import { IlumoProfileCard } from '@/components/names/IlumoProfileCard';
import { Section } from './Section';

const address = 'SGSDU5AT6SW3VRNZMD34FO6SAY7OOCPYAL2V4ACCIMO44JJRLYMM25V6QQ';
/**
 * Pairs such as `['twitter', 'alice']`, which `Object.fromEntries` turns into an object below.
 */
const links = ['twitter', 'github', 'discord', 'website', 'telegram'].map((key) => [key, 'alice']);

export function Profiles() {
  return (
    <Section title="Profiles">
      <IlumoProfileCard address={address} />
      <IlumoProfileCard
        address={address}
        title="Friend Profile"
        ilumoProfile={{
          name: 'a-very-long-name-that-does-not-fit.zun',
          address,
          avatar: 'http://localhost:4600/pictures/alice', // needs a running devnet
          bio: 'Paints with light, mostly at dusk, and sells the results to whoever stays up.',
          socialLinks: Object.fromEntries(links),
        }}
      />
    </Section>
  );
}
