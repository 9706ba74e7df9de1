import { type Transaction, TransactionType } from 'algosdk';

import { quoteText, quoteUnlessUrl } from '@/utils/sanitizeText';
import { describeApplicationCall } from './applicationCalls';
import { formatKey, listDetails } from './details';
import { type Description, nativeCoin, type Risk } from './types';

/** What depends on the transaction's type: the title, what is moved to whom, the risks and the type's own fields. */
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
      details: listDetails({ 'Close To': closeRemainderTo }),
      risks: closeRemainderTo && [
        {
          title: 'Empties and closes the account',
          explanation: 'Everything that is left in the account goes to:',
          address: closeRemainderTo.toString(),
          threatens: 'account',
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
      amount: { amount, token: { kind: 'asa', id: Number(assetIndex) } },
      takenFrom: assetSender?.toString(),
      details: listDetails({ 'Asset ID': assetIndex, 'Close To': closeRemainderTo }),
      risks: [
        ...(closeRemainderTo
          ? [
              {
                title: 'Gives away all of this asset',
                explanation: 'Everything that the account still has of it goes to:',
                address: closeRemainderTo.toString(),
                threatens: 'assets' as const,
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
    const details = listDetails({
      'Vote Key': formatKey(voteKey),
      'Selection Key': formatKey(keyreg!.selectionKey),
      'State Proof Key': formatKey(keyreg!.stateProofKey),
      'First Round': voteFirst?.toString(), // may be 0
      'Last Round': voteLast,
      'Key Dilution': voteKeyDilution,
    });
    if (nonParticipation) {
      return {
        title: 'Key registration (offline for good)',
        details,
        risks: [
          {
            title: 'Ends participation for good',
            explanation:
              'The account can never take part in consensus or earn rewards again. This cannot be undone.',
          },
        ],
      };
    }
    if (voteKey) return { title: 'Key registration (online)', details };
    return {
      title: 'Key registration (offline)',
      details,
      risks: [
        {
          title: 'Takes the account offline',
          explanation: 'It stops taking part in consensus, and earns nothing for it any more.',
        },
      ],
    };
  },

  [TransactionType.acfg]: ({ assetConfig }) => {
    const { assetIndex, total, decimals, defaultFrozen, ...config } = assetConfig!;
    const { manager, reserve, freeze, clawback, assetMetadataHash } = config;
    const isNew = assetIndex === 0n;
    const isDestroyed = !isNew && !manager && !reserve && !freeze && !clawback;
    const nobody = isDestroyed ? undefined : 'Nobody';
    return {
      title: isNew ? 'Create an asset' : isDestroyed ? 'Destroy an asset' : 'Change an asset',
      details: listDetails({
        'Asset ID': assetIndex,
        Name: quoteText(config.assetName),
        Unit: quoteText(config.unitName),
        URL: quoteUnlessUrl(config.assetURL, MAX_URL_LENGTH),
        Total: isNew || total ? `${total} base units, ${decimals} decimals` : undefined,
        Starts: defaultFrozen ? 'Frozen in every account' : undefined,
        'Metadata Hash': formatKey(assetMetadataHash),
        Manager: manager ?? nobody,
        Reserve: reserve ?? nobody,
        Freeze: freeze ?? nobody,
        Clawback: clawback ?? nobody,
      }),
      risks: isNew ? [] : [isDestroyed ? destroysAsset : changesAsset],
    };
  },

  [TransactionType.afrz]: ({ assetFreeze }) => {
    const { assetIndex, freezeAccount, frozen } = assetFreeze!;
    return {
      title: frozen ? 'Freeze an asset' : 'Unfreeze an asset',
      details: listDetails({ 'Asset ID': assetIndex, Account: freezeAccount }),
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

/** The networks don't accept longer ones. */
const MAX_URL_LENGTH = 96;

const destroysAsset: Risk = {
  title: 'Destroys the asset',
  explanation: 'It is gone for good. This cannot be undone.',
};

const changesAsset: Risk = {
  title: 'Changes who controls the asset',
  explanation: 'A role that nobody has from then on can never be given to anybody again.',
};
