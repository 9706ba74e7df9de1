/*
 * Shows rows and the cards, sections and lists made of them, from plain details and network badges
 * to settings, an amount field and a loading skeleton. The switch, the account checkboxes and the
 * amount field get their values and setters from local state, so they react; the other handlers do
 * nothing.
 */
import { useState } from 'react';
import { AccountCheckboxes } from '@/components/accounts/AccountCheckboxes';
import { TokenPicture } from '@/components/assets/TokenPicture';
import { AmountBlock } from '@/components/form/AmountBlock';
import { parseTypedAmount } from '@/components/form/parseTypedAmount';
import { NetworkBadge } from '@/components/networks/NetworkBadge';
import { NetworkBadges } from '@/components/networks/NetworkBadges';
import { NetworkLabel } from '@/components/networks/NetworkLabel';
import { CopyBox } from '@/components/ui/content/CopyBox';
import { ChoiceRow } from '@/components/ui/rows/ChoiceRow';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { ListRow } from '@/components/ui/rows/ListRow';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';
import { SettingsRow, SettingToggle } from '@/components/ui/rows/SettingsRow';
import { SettingsSection } from '@/components/ui/rows/SettingsSection';
import { AVAILABLE_NETWORKS, DEFAULT_NETWORK_ID } from '@/services/network/networks';
import { Section } from './Section';

const address = 'AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAY5HFKQ';
/**
 * Gets an empty list, so both list rows show what the component draws without a picture.
 */
const picture = <TokenPicture pictures={[]} size={44} />;
const nothing = () => {};

/**
 * The first detail rows give five variants the same value, so that they differ just in label and
 * style. `AVAILABLE_NETWORKS` is spread into a new array, which keeps the shared list out of the
 * component's reach.
 */
export function Rows() {
  const [isOn, setOn] = useState(true);
  // Holds addresses, not account objects. The setter itself is passed as `onChange`, so the
  // component must hand over a new set: React skips the update if it gets the same set again, even
  // with other contents.
  const [ticked, setTicked] = useState(new Set([address]));
  // The typed text is the state, and the amount is parsed from it on each render, so the two can't
  // diverge. With 6 decimals, 1.5 coins are 1,500,000 base units, and the `max` of 10,000,000 is
  // 10 coins.
  const [text, setText] = useState('1.5');
  return (
    <Section title="Rows">
      <DetailCard title="Details">
        {(['plain', 'muted', 'strong', 'primary', 'code'] as const).map((variant) => (
          <DetailRow key={variant} label={variant} value="1,234.5 ZUN" variant={variant} />
        ))}
        <DetailRow label="Too long for a line" value={address} variant="code" />
        <DetailRow label="To copy" value="AAAAAA...Y5HFKQ" onCopy={nothing} />
        <DetailRow label="Coin" value={<NetworkBadge networkId={DEFAULT_NETWORK_ID} />} />
        <DetailRow label="Network" value={<NetworkLabel networkId={DEFAULT_NETWORK_ID} />} />
        <NetworkBadges networks={[...AVAILABLE_NETWORKS]} />
        <CopyBox label="Address" address={address} />
      </DetailCard>
      <ListRow picture={picture} title="Only informs" subtitle="A second line" />
      <ListRow picture={picture} title="Pressable" subtitle={address} isCode onPress={nothing} />
      <ChoiceRow icon="wallet" title="A choice" text="The current one" isCurrent />
      <AccountCheckboxes
        accounts={[{ address, label: 'Savings' }]}
        selected={ticked}
        onChange={setTicked}
      />
      <SettingsSection title="Settings" icon="options">
        <SettingsRow icon="moon" label="Theme" value="Dark" onPress={nothing} />
        <SettingToggle
          icon="flask"
          label="A switch"
          description="What it does"
          value={isOn}
          onValueChange={setOn}
        />
        <SettingsRow icon="key" label="Disabled" subtitle="And why" disabled onPress={nothing} />
        <SettingsRow icon="trash" label="Delete" danger showChevron={false} onPress={nothing} />
      </SettingsSection>
      <AmountBlock
        asset={{ symbol: 'ZUN', decimals: 6 }}
        text={text}
        onChange={setText}
        amount={parseTypedAmount(text, 6)}
        max={10_000_000n}
        disabled={false}
      />
      <ListSkeleton label="Loading rows..." showsLabel />
    </Section>
  );
}
