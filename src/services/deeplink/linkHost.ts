import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { LinkHost, LinkRoute } from './types';

let isAsking = false;

/**
 * Completes when a button is pressed: with false for the one that cancels. A page may open any number of links:
 * one that comes while another has a question open goes no further.
 */
async function ask(title: string, message: string, buttons: DialogButton[]): Promise<boolean> {
  if (isAsking) return false;
  isAsking = true;
  try {
    return await answerTo(title, message, buttons);
  } finally {
    isAsking = false;
  }
}

function answerTo(title: string, message: string, buttons: DialogButton[]): Promise<boolean> {
  return new Promise((resolve) => {
    const answering = buttons.map((button) => ({
      ...button,
      onPress: () => resolve(button.style !== 'cancel'),
    }));
    showDialog(title, message, answering);
  });
}

/** Says why a link goes no further. No message repeats any of the link's own text. */
export async function refuse(title: string, message: string): Promise<false> {
  await ask(title, message, [{ text: 'OK' }]);
  return false;
}

export const refuseAsUnknown = () =>
  refuse('Invalid Deep Link', 'This link is damaged, or not of a kind that Zun Wallet can open.');

/** Nothing from outside gets past the first run and its PIN. */
export async function mayEnter(host: LinkHost): Promise<boolean> {
  if (await host.whenReady()) return true;
  return refuse('Wallet Not Set Up', 'Set up your wallet first, then open the link again.');
}

/** True when the screen was opened. */
export async function navigateToRoute(host: LinkHost, route: LinkRoute): Promise<boolean> {
  if (!(await mayEnter(host))) return false;
  host.open(route);
  return true;
}

/** True when the link's network is the active one, or has become it with the user's consent. */
export async function ensureCorrectNetwork(host: LinkHost, target: NetworkId): Promise<boolean> {
  if (!(await mayEnter(host))) return false;
  const current = host.currentNetwork();
  if (target === current) return true;
  const { name } = getNetworkConfig(target);
  const isAgreed = await ask(
    'Switch Network?',
    `This request is for ${name}, but you're currently on ${getNetworkConfig(current).name}. Would you like to switch networks?`,
    [{ text: 'Cancel', style: 'cancel' }, { text: 'Switch' }],
  );
  if (!isAgreed) return false;
  try {
    await host.switchNetwork(target);
    return true;
  } catch (error) {
    console.error('Failed to switch network:', error);
    return refuse('Network Switch Failed', `Failed to switch to ${name}. Please try again.`);
  }
}
