import { type DialogButton, showDialog } from '@/platform/dialogs/dialogs';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { LinkHost, LinkRoute } from './types';

let isQuestionOpen = false;

/**
 * Shows a dialog, and resolves to false if the user cancels. If the dialog of another link is already open, it resolves
 * to false at once, as a web page could open any number of links.
 */
async function askUser(title: string, message: string, buttons: DialogButton[]): Promise<boolean> {
  if (isQuestionOpen) return false;
  isQuestionOpen = true;
  try {
    return await showQuestion(title, message, buttons);
  } finally {
    isQuestionOpen = false;
  }
}

function showQuestion(title: string, message: string, buttons: DialogButton[]): Promise<boolean> {
  return new Promise((resolve) => {
    const resolvingButtons = buttons.map((button) => ({
      ...button,
      onPress: () => resolve(button.style !== 'cancel'),
    }));
    showDialog(title, message, resolvingButtons);
  });
}

/** Shows why a link can't be opened. The message must not contain any text of the link. */
export async function refuse(title: string, message: string): Promise<false> {
  await askUser(title, message, [{ text: 'OK' }]);
  return false;
}

export const refuseAsUnknown = () =>
  refuse('Invalid Deep Link', 'This link is damaged, or not of a kind that Zun Wallet can open.');

/** Resolves to false and shows a message if the wallet isn't set up yet. */
export async function ensureWalletReady(host: LinkHost): Promise<boolean> {
  if (await host.whenReady()) return true;
  return refuse('Wallet Not Set Up', 'Set up your wallet first, then open the link again.');
}

/** Resolves to true if the screen was opened. */
export async function navigateToRoute(host: LinkHost, route: LinkRoute): Promise<boolean> {
  if (!(await ensureWalletReady(host))) return false;
  host.open(route);
  return true;
}

interface PaymentParams {
  recipient?: string;
  amount?: string;
  asset?: string;
}

/** Opens the payment form, or fills in the one that the code was scanned for. */
export async function openPayment(
  host: LinkHost,
  payment: PaymentParams,
  networkId: NetworkId,
): Promise<boolean> {
  const { form } = host;
  // What somebody has chosen to send stays on its network if a code only names the recipient
  const isRecipientOnly = !Number(payment.amount) && !payment.asset;
  const staysOnNetwork = isRecipientOnly && form?.hasChosenToken;
  if (!staysOnNetwork && !(await ensureCorrectNetwork(host, networkId))) return false;
  const params = { ...payment, networkId, source: form ? 'scan' : 'link' };
  return navigateToRoute(host, { tab: form?.tab ?? 'Home', screen: 'Send', params });
}

/** Asks the user to switch if `target` isn't the active network. Resolves to true if it is active then. */
export async function ensureCorrectNetwork(host: LinkHost, target: NetworkId): Promise<boolean> {
  if (!(await ensureWalletReady(host))) return false;
  const current = host.currentNetwork();
  if (target === current) return true;
  const { name } = getNetworkConfig(target);
  const isAgreed = await askUser(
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
