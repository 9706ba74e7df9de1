// The number of QR codes that a signer's camera has to read for a request, relative to the minimum for its text.
import {
  assignGroupID,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';
import { create } from 'qrcode';
import '../lib/sources.mjs';
import { report } from '../lib/benchmarks.mjs';

const { person } = await import('../../devnet/people.ts');
const { RemoteSignerService } = await import('../../src/services/signer/RemoteSignerService.ts');
const { AnimatedQRService } = await import('../../src/utils/codecs/animatedQr.ts');

const [alice, bob] = [person('alice').address, person('bob').address];
const suggestedParams = {
  fee: 1000n,
  flatFee: true,
  minFee: 1000n,
  firstValid: 48_000_000n,
  lastValid: 48_001_000n,
  genesisID: 'mainnet-v1.0',
  genesisHash: Buffer.from('wGHE2Pwdvd7S12BL5FaOP20EGYesN73ktiC1qzkkit8=', 'base64'),
};
const pay = (noteLength = 0) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice,
    receiver: bob,
    amount: 2_500_000n,
    note: new Uint8Array(noteLength).fill(65),
    suggestedParams,
  });
const call = (i) =>
  makeApplicationNoOpTxnFromObject({
    sender: alice,
    appIndex: 395_614 + i,
    appArgs: [new Uint8Array(4).fill(i), new Uint8Array(32).fill(i), new Uint8Array(32).fill(i)],
    boxes: [{ appIndex: 0, name: new Uint8Array(33).fill(i) }],
    suggestedParams,
  });
const group = (length) =>
  assignGroupID([pay(), ...Array.from({ length: length - 1 }, (_, i) => call(i))]);

const requests = {
  'a payment': [pay()],
  'a payment with a long note': [pay(1000)],
  'a token transfer': group(2),
  'a swap': group(6),
  'the largest group': group(16),
};

async function qrFrames() {
  let read = 0;
  let fewest = 0;
  for (const [name, transactions] of Object.entries(requests)) {
    const request = await RemoteSignerService.createSigningRequest(transactions, []);
    const text = RemoteSignerService.encodePayload(request);
    const { frames } = AnimatedQRService.encode(text);
    const needed = readUntilComplete(frames, text);
    const possible = Math.ceil(Buffer.byteLength(text) / capacityOf(frames));
    console.log(
      `  ${name}: ${needed} codes for ${Buffer.byteLength(text)} bytes, at least ${possible}`,
    );
    read += needed;
    fewest += possible;
  }
  return [
    {
      name: 'codes read for a request / the fewest that could hold it',
      value: read / fewest,
      goal: 1.5,
    },
  ];
}

/** Returns the number of frames that the scanner needs. */
function readUntilComplete(frames, text) {
  if (frames.length === 1) return frames[0] === text ? 1 : NaN;
  const decoder = AnimatedQRService.createDecoder();
  for (const [i, frame] of frames.entries()) {
    const { data } = AnimatedQRService.processFrame(decoder, frame);
    if (data === text) return i + 1;
  }
  return NaN;
}

/** The maximum number of bytes in the largest of these codes. */
function capacityOf(frames) {
  const versionOf = (text) => create(text, { errorCorrectionLevel: 'L' }).version;
  const version = Math.max(...frames.map(versionOf));
  let bytes = 1;
  while (versionOf([{ data: Buffer.alloc(bytes + 1), mode: 'byte' }]) <= version) bytes++;
  return bytes;
}

report(await qrFrames());
