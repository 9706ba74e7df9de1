import { type Address, bytesToBase64, type Transaction, TransactionType } from 'algosdk';

import { sanitizeText } from '@/utils/sanitizeText';
import { describeApplicationCall } from './applicationCalls';
import { type Description, type Detail, nativeCoin, type Risk, type Token } from './types';

const asset = (id: bigint): Token => ({ kind: 'asa', id: Number(id) });

/** The title, amount, details and risks that depend on the transaction's type. */
export function describeKind(transaction: Transaction): Description {
  const describe = kinds[transaction.type];
  return describe?.(transaction) ?? { title: 'Other transaction' };
}

const kinds: Partial<Record<TransactionType, (transaction: Transaction) => Description>> = {
  [TransactionType.pay]: ({ payment }) => {
    const { receiver, amount, closeRemainderTo } = payment!;
    return {
      title: 'Payment',
      to: receiver.toString(),
      amount: { amount, token: nativeCoin },
      risks: closeRemainderTo && [
        {
          title: 'Empties and closes the account',
          explanation: 'Everything that is left in the account goes to:',
          address: closeRemainderTo.toString(),
        },
      ],
    };
  },

  [TransactionType.axfer]: ({ sender, assetTransfer }) => {
    const { assetIndex, amount, receiver, assetSender, closeRemainderTo } = assetTransfer!;
    const isOptIn = amount === 0n && receiver.equals(sender) && !closeRemainderTo && !assetSender;
    return {
      title: isOptIn ? 'Add asset to the account' : 'Asset transfer',
      to: receiver.toString(),
      amount: { amount, token: asset(assetIndex) },
      takenFrom: assetSender?.toString(),
      risks: [
        ...(closeRemainderTo
          ? [
              {
                title: 'Gives away all of this asset',
                explanation: 'Everything that the account still has of it goes to:',
                address: closeRemainderTo.toString(),
              },
            ]
          : []),
        ...(assetSender
          ? [
              {
                title: 'Takes the asset from another account',
                explanation: 'The amount is not the sender’s. It is taken from:',
                address: assetSender.toString(),
              },
            ]
          : []),
      ],
    };
  },

  [TransactionType.keyreg]: ({ keyreg }) => {
    const { voteKey, voteFirst, voteLast, voteKeyDilution, nonParticipation } = keyreg!;
    if (nonParticipation) {
      return {
        title: 'Key registration (offline for good)',
        risks: [
          {
            title: 'Ends participation for good',
            explanation:
              'The account can never take part in consensus or earn rewards again. This cannot be undone.',
          },
        ],
      };
    }
    if (!voteKey) {
      return {
        title: 'Key registration (offline)',
        risks: [
          {
            title: 'Takes the account offline',
            explanation: 'It stops taking part in consensus, and earns nothing for it any more.',
          },
        ],
      };
    }
    return {
      title: 'Key registration (online)',
      details: [
        key('Vote key:', voteKey),
        key('Selection key:', keyreg!.selectionKey),
        key('State proof key:', keyreg!.stateProofKey),
        { label: 'Valid rounds:', value: `${voteFirst} to ${voteLast}` },
        { label: 'Key dilution:', value: String(voteKeyDilution) },
      ],
    };
  },

  [TransactionType.acfg]: ({ assetConfig }) => {
    const { assetIndex, total, decimals, assetName, unitName, ...config } = assetConfig!;
    const { manager, reserve, freeze, clawback } = config;
    const roles = [
      role('Manager:', manager),
      role('Reserve:', reserve),
      role('Freeze:', freeze),
      role('Clawback:', clawback),
    ];
    if (assetIndex === 0n) {
      return {
        title: 'Create an asset',
        details: [
          {
            label: 'Name:',
            value:
              [assetName, unitName]
                .map((name) => sanitizeText(name))
                .filter(Boolean)
                .join(' · ') || 'None',
          },
          { label: 'Total:', value: `${total} base units, ${decimals} decimals` },
          ...roles,
        ],
      };
    }
    const details = [{ label: 'Asset ID:', value: String(assetIndex) }];
    if (!manager && !reserve && !freeze && !clawback) {
      return { title: 'Destroy an asset', details, risks: [destroysAsset] };
    }
    return { title: 'Change an asset', details: [...details, ...roles], risks: [changesAsset] };
  },

  [TransactionType.afrz]: ({ assetFreeze }) => {
    const { assetIndex, freezeAccount, frozen } = assetFreeze!;
    return {
      title: frozen ? 'Freeze an asset' : 'Unfreeze an asset',
      to: freezeAccount.toString(),
      details: [{ label: 'Asset ID:', value: String(assetIndex) }],
      risks: frozen
        ? [
            {
              title: 'Freezes somebody’s asset',
              explanation: 'It can no longer be moved by:',
              address: freezeAccount.toString(),
            },
          ]
        : [],
    };
  },

  [TransactionType.appl]: describeApplicationCall,
};

const key = (label: string, bytes?: Uint8Array): Detail => ({
  label,
  value: bytes ? bytesToBase64(bytes) : 'None',
});

const role = (label: string, address?: Address): Detail => ({
  label,
  value: address ? { address: address.toString() } : 'Nobody',
});

const destroysAsset: Risk = {
  title: 'Destroys the asset',
  explanation: 'It is gone for good. This cannot be undone.',
};

const changesAsset: Risk = {
  title: 'Changes who controls the asset',
  explanation: 'A role that nobody has from then on can never be given to anybody again.',
};
