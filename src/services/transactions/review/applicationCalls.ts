import {
  type Address,
  ALGORAND_ZERO_ADDRESS_STRING,
  OnApplicationComplete,
  type Transaction,
} from 'algosdk';

import { describeTokenCall } from './describeTokenCall';
import { formatBytes, formatHash, joinIds, listDetails, listEach, technical } from './details';
import { formatNft } from './formatWithSymbol';
import { tokenCallOf } from './tokenCalls';
import type { Description, Detail, Risk } from './types';

/** Describes an application call: a call of a known token method by what it does, any other by its content. */
export function describeApplicationCall(transaction: Transaction): Description {
  const { appIndex, onComplete } = transaction.applicationCall!;
  const { title, risk } = actions[onComplete];
  const call = tokenCallOf(transaction);
  const {
    risks = [],
    details = [],
    ...description
  }: Description = call
    ? describeTokenCall(call, appIndex)
    : { title: appIndex === 0n ? 'Create an application' : title };
  const isPlain = onComplete === OnApplicationComplete.NoOpOC;
  const argumentCount = call && 'argumentCount' in call ? call.argumentCount : 0;
  return {
    ...description,
    calledContract: argumentCount ? undefined : Number(appIndex) || undefined,
    details: [
      ...listDetails({
        'Application ID': appIndex,
        NFT: description.nft && formatNft(description.nft),
        Action: isPlain || description.title === title ? undefined : title,
      }),
      ...details,
      ...listContent(transaction, argumentCount),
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

/** What the call passes to the program, without the first arguments, which were already described. */
function listContent({ applicationCall, sender }: Transaction, describedCount: number): Detail[] {
  const { appArgs, accounts, foreignApps, foreignAssets, boxes, access, ...call } =
    applicationCall!;
  const resources = <T>(pick: (resource: (typeof access)[number]) => T | undefined) =>
    access.map(pick).filter((value) => value !== undefined);
  /** In this list, zeros stand for the sender and for the called application. */
  const holder = (address: Address | string) =>
    String(address) === ALGORAND_ZERO_ADDRESS_STRING ? sender : address;
  const application = (id: number | bigint) => (id ? `Application ${id}` : 'This application');
  const storage = (numbers: number, texts: number) =>
    numbers || texts ? `${numbers} numbers, ${texts} byte slices` : undefined;
  return [
    ...listEach('Argument', appArgs.slice(describedCount), formatBytes).map(
      ({ label, value }, i) => ({ label: `${label} ${describedCount + i + 1}`, value }),
    ),
    ...listEach('Account', [...accounts, ...resources(({ address }) => address)], (address) => ({
      address: address.toString(),
    })),
    ...listDetails({
      Applications: joinIds([...foreignApps, ...resources(({ appIndex }) => appIndex)]),
      Assets: joinIds([...foreignAssets, ...resources(({ assetIndex }) => assetIndex)]),
      'Approval Program': call.approvalProgram.length && formatHash(call.approvalProgram),
      'Clear Program': call.clearProgram.length && formatHash(call.clearProgram),
      'Extra Pages': call.extraPages,
      'Global Storage': storage(call.numGlobalInts, call.numGlobalByteSlices),
      'Local Storage': storage(call.numLocalInts, call.numLocalByteSlices),
    }),
    ...technical([
      ...listDetails({ 'Rejected From Version': call.rejectVersion }),
      ...listEach('Box', [...boxes, ...resources(({ box }) => box)], ({ appIndex, name }) =>
        [appIndex || 'This application', formatBytes(name)].join(': '),
      ),
      ...listEach(
        'Holding',
        resources(({ holding }) => holding),
        ({ assetIndex, address }) => `Asset ${assetIndex} of ${holder(address)}`,
      ),
      ...listEach(
        'Local State',
        resources(({ locals }) => locals),
        ({ appIndex, address }) => `${application(appIndex)} of ${holder(address)}`,
      ),
    ]),
  ];
}
