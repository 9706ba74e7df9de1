import type { IconName } from '@/components/ui/Icon';
import type { ExperimentalFlags } from '@/services/preferences/settings';

export interface FabEntry {
  id: string;
  label: string;
  icon: IconName;
  tab: string;
  screen?: string;
  /** The experimental feature that must be enabled. */
  needs?: keyof ExperimentalFlags;
}

/** From top to bottom. */
export const menuEntries: FabEntry[] = [
  { id: 'discover', label: 'Discover Zun', icon: 'compass', tab: 'Discover' },
  {
    id: 'swap',
    label: 'Swap Tokens',
    icon: 'swap-horizontal',
    tab: 'Home',
    screen: 'Swap',
    needs: 'swapEnabled',
  },
  { id: 'send', label: 'Send Tokens', icon: 'arrow-up', tab: 'Home', screen: 'Send' },
  { id: 'receive', label: 'Receive Tokens', icon: 'arrow-down', tab: 'Home', screen: 'Receive' },
  {
    id: 'claim',
    label: 'Claim Tokens',
    icon: 'gift-outline',
    tab: 'Home',
    screen: 'ClaimableTokens',
  },
  {
    id: 'messages',
    label: 'Messages',
    icon: 'chatbubbles',
    tab: 'Friends',
    screen: 'MessagesInbox',
    needs: 'messagingEnabled',
  },
];

/** The position of an entry while the menu opens. Entries near the button move first. */
export function entryMotion(progress: number, index: number, count: number) {
  'worklet';
  const distance = count - 1 - index;
  const start = 0.08 * distance;
  const end = 0.3 + 0.12 * distance;
  const own = Math.min(1, Math.max(0, (progress - start) / (end - start)));
  return {
    rise: own * (80 + 64 * distance),
    scale: own < 0.5 ? 0.5 + own * 0.8 : 0.9 + (own - 0.5) * 0.2,
    opacity: own < 0.4 ? own * 1.75 : 0.7 + (own - 0.4) * 0.5,
  };
}
