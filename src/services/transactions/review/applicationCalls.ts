import { bytesToHex, OnApplicationComplete, type Transaction } from 'algosdk';

import type { Description, Detail, Risk } from './types';
import { describeTokenCall } from './describeTokenCall';
import { tokenCallOf } from './tokenCalls';

/** Describes an application call: a call of a known token method by what it does, any other by its content. */
export function describeApplicationCall(transaction: Transaction): Description {
  const { appIndex, onComplete } = transaction.applicationCall!;
  const appId = Number(appIndex);
  const { title, risk } = actions[onComplete];
  const call = tokenCallOf(transaction);
  const {
    details = [],
    risks = [],
    ...known
  }: Partial<Description> = call ? describeTokenCall(call) : {};
  return {
    title: appId === 0 ? 'Create an application' : title,
    to: 'App Call',
    ...known,
    details: [
      { label: 'Application:', value: appId === 0 ? 'New' : String(appId) },
      ...details,
      ...listContent(transaction, known.to !== undefined),
    ],
    risks: risk ? [risk, ...risks] : risks,
  };
}

const actions: Record<OnApplicationComplete, { title: string; risk?: Risk }> = {
  [OnApplicationComplete.NoOpOC]: { title: 'Application call' },
  [OnApplicationComplete.OptInOC]: { title: 'Join an application' },
  [OnApplicationComplete.CloseOutOC]: { title: 'Leave an application' },
  [OnApplicationComplete.ClearStateOC]: {
    title: 'Leave an application at once',
    risk: {
      title: 'Leaves the application at once',
      explanation: 'Whatever it still keeps for the account is lost.',
    },
  },
  [OnApplicationComplete.UpdateApplicationOC]: {
    title: 'Change an application',
    risk: {
      title: 'Replaces the application’s program',
      explanation: 'The new program decides about everything that the application holds.',
    },
  },
  [OnApplicationComplete.DeleteApplicationOC]: {
    title: 'Delete an application',
    risk: {
      title: 'Deletes the application',
      explanation: 'What it still holds is lost. This cannot be undone.',
    },
  },
};

/** What the call passes to the program. Arguments and boxes are left out if the call was already described. */
function listContent({ applicationCall }: Transaction, isDescribed: boolean): Detail[] {
  const { appArgs, accounts, foreignApps, foreignAssets, boxes, access } = applicationCall!;
  const resources = (pick: (resource: (typeof access)[number]) => unknown) =>
    access.map(pick).filter((value) => value !== undefined);
  const apps = [...foreignApps, ...resources(({ appIndex }) => appIndex)];
  const assets = [...foreignAssets, ...resources(({ assetIndex }) => assetIndex)];
  const others = [...accounts, ...resources(({ address }) => address)];
  const boxCount = boxes.length + resources(({ box }) => box).length;
  return [
    ...(isDescribed
      ? []
      : appArgs.map((arg, i) => ({ label: `Argument ${i + 1}:`, value: formatArgument(arg) }))),
    ...others.map((address) => ({ label: 'Account:', value: { address: String(address) } })),
    ...(apps.length ? [{ label: 'Applications:', value: apps.join(', ') }] : []),
    ...(assets.length ? [{ label: 'Assets:', value: assets.join(', ') }] : []),
    ...(boxCount && !isDescribed ? [{ label: 'Boxes:', value: String(boxCount) }] : []),
  ];
}

const MAX_ARGUMENT_BYTES = 64;

/** Printable ASCII is shown as text, anything else in hexadecimal. */
function formatArgument(argument: Uint8Array): string {
  if (argument.length === 0) return 'Empty';
  const letters = String.fromCharCode(...argument.slice(0, MAX_ARGUMENT_BYTES));
  const text = /^[ -~]+$/.test(letters)
    ? letters
    : `0x${bytesToHex(argument.slice(0, MAX_ARGUMENT_BYTES))}`;
  return argument.length > MAX_ARGUMENT_BYTES ? `${text}… (${argument.length} bytes)` : text;
}
