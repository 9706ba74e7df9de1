import type { Transaction } from 'algosdk';

/** One page of the device's display. */
export interface Screen {
  title: string;
  text?: string;
  /** What pressing both buttons does here. */
  press?: () => void;
}

type Rows = [title: string, value: unknown][];

const types: Record<string, string> = {
  pay: 'Payment',
  axfer: 'Asset transfer',
  acfg: 'Asset config',
  afrz: 'Asset freeze',
  keyreg: 'Key registration',
  appl: 'Application call',
};

/** The device calls the coin of every network ALGO. */
const coins = (amount: bigint) => `ALGO ${withPoint(Number(amount) / 1e6)}`;
const withPoint = (amount: number) => (Number.isInteger(amount) ? `${amount}.0` : `${amount}`);

/** The assets that the device knows by name. There are more. */
const named = new Map([[31566704n, 'USDC']]);

const isOptIn = ({ sender, assetTransfer }: Transaction) =>
  assetTransfer?.amount === 0n && assetTransfer.receiver.equals(sender);

function details(txn: Transaction): Rows {
  const { payment, assetTransfer, assetConfig, assetFreeze, keyreg, applicationCall } = txn;
  if (payment) {
    return [
      ['Receiver', payment.receiver],
      ['Amount', coins(payment.amount)],
      ['Close to', payment.closeRemainderTo],
    ];
  }
  if (assetTransfer) {
    const { assetIndex, amount } = assetTransfer;
    const name = named.get(assetIndex);
    return [
      ['Asset ID', name ? `${name} (#${assetIndex})` : `#${assetIndex}`],
      ['Amount', name ? `${name} ${withPoint(Number(amount) / 1e6)}` : `Base unit ${amount}`],
      ['Asset src', assetTransfer.assetSender],
      ['Asset dst', isOptIn(txn) ? undefined : assetTransfer.receiver],
      ['Asset close', assetTransfer.closeRemainderTo],
    ];
  }
  const changedAsset = assetConfig ?? assetFreeze;
  if (changedAsset) return [['Asset ID', changedAsset.assetIndex]];
  if (keyreg) {
    const { voteKey, selectionKey, voteFirst, voteLast, voteKeyDilution } = keyreg;
    return [
      ['Vote PK', voteKey && Buffer.from(voteKey).toString('base64')],
      ['VRF PK', selectionKey && Buffer.from(selectionKey).toString('base64')],
      ['Vote first', voteFirst],
      ['Vote last', voteLast],
      ['Key dilution', voteKeyDilution],
      ['Participating', voteKey ? 'Yes' : 'No'],
    ];
  }
  if (applicationCall) {
    const { appIndex, onComplete, appArgs } = applicationCall;
    return [
      ['App ID', appIndex],
      ['On completion', onComplete],
      ...appArgs.map((arg, i): Rows[number] => [
        `App arg ${i}`,
        Buffer.from(arg).toString('hex') || 'empty',
      ]),
    ];
  }
  return [];
}

/** The pages that the user checks before signing. */
export function reviewOf(txn: Transaction): Screen[] {
  const rows: Rows = [
    ['Txn type', isOptIn(txn) ? 'Opt-in' : types[txn.type]],
    ['Sender', txn.sender],
    ['Rekey to', txn.rekeyTo && `WARNING: ${txn.rekeyTo}`],
    ['Fee', coins(txn.fee)],
    ['Genesis ID', txn.genesisID],
    ['Lease', txn.lease && Buffer.from(txn.lease).toString('base64')],
    ['Note', txn.note.length > 0 ? `${txn.note.length} bytes` : undefined],
    ...details(txn),
  ];
  return rows
    .filter(([, value]) => value !== undefined)
    .map(([title, value]) => ({ title, text: String(value) }));
}
