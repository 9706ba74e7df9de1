import createFraming from '@ledgerhq/hw-transport-webhid/lib/hid-framing';

import { SoftwareLedger } from '~/devnet/ledger/SoftwareLedger';
import type { LedgerReport } from './link';
import { webUsbLink } from './webUsb';

/** A device as WebHID shows it: commands and answers come in frames. */
class HidLedger extends EventTarget {
  readonly vendorId = 11415;
  readonly productId = 20497;
  readonly productName = 'Nano S Plus';
  private readonly ledger = new SoftwareLedger();
  private received: ReturnType<ReturnType<typeof createFraming>['reduceResponse']> | undefined;

  async open() {}

  async sendReport(_id: number, report: Uint8Array) {
    const frame = Buffer.from(report);
    const framing = createFraming(frame.readUInt16BE(0), 64);
    this.received = framing.reduceResponse(this.received as never, frame);
    const command = framing.getReducedResult(this.received);
    if (!command) return;
    this.received = undefined;
    for (const block of framing.makeBlocks(Buffer.from(await this.ledger.exchange(command)))) {
      const { buffer } = new Uint8Array(block);
      this.dispatchEvent(Object.assign(new Event('inputreport'), { data: { buffer } }));
    }
  }
}

test('a Ledger is reported once it is chosen, and from then on opened without a choice', async () => {
  const device = new HidLedger();
  const allowed: HidLedger[] = [];
  const hid = Object.assign(new EventTarget(), {
    getDevices: async () => allowed,
    async requestDevice() {
      allowed.push(device);
      return [device];
    },
  });
  Object.defineProperty(globalThis, 'navigator', { value: { hid }, configurable: true });

  const reports: LedgerReport[] = [];
  const next = (report: LedgerReport) => reports.push(report);
  const stop = webUsbLink.watch({ next, error: jest.fn(), complete: jest.fn() });
  await expect(webUsbLink.openKnown('11415:20497')).rejects.toThrow('Plug in your Ledger');
  expect(reports).toEqual([]);
  await webUsbLink.choose!();
  hid.dispatchEvent(Object.assign(new Event('disconnect'), { device }));
  expect(reports).toMatchObject([
    { type: 'add', device: { id: '11415:20497', name: 'Nano S Plus' } },
    { type: 'remove', id: '11415:20497' },
  ]);
  stop();

  const transport = await webUsbLink.openKnown('11415:20497');
  expect((await transport.send(0xb0, 0x01, 0, 0)).toString('latin1')).toContain('Algorand');
});
