import { showDialog } from '@/platform/dialogs/dialogs';
import { endpoints } from '@/platform/environment';
import { NetworkId } from '@/services/network/networks';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { person } from '~/devnet/people';
import { resolveName } from './recipient';
import { verifyNameOwner } from './verifyNameOwner';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

const name = 'bob.zun';
const [bob, carol] = [person('bob').address, person('carol').address];

let devnet: Devnet;

beforeAll(async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  devnet = await startDevnet();
  endpoints.ilumo = `${devnet.url}/ilumo`;
});
afterAll(() => devnet.close());

test('a name that was transferred while the form was open is not paid to its old owner', async () => {
  const found = await resolveName(name, NetworkId.ZUN_MAINNET);
  expect(found.address).toBe(bob);
  const tryAgain = jest.fn();
  const onChange = jest.fn();
  const verify = () =>
    verifyNameOwner({ ...found, text: name, isResolving: false, tryAgain }, onChange);
  expect(await verify()).toBe(true);

  devnet.world.names.set(name, { name, address: carol, metadata: {} });
  expect(await verify()).toBe(false);
  expect(onChange).toHaveBeenCalledWith({ text: name, known: { address: bob, name } });
  expect(tryAgain).toHaveBeenCalled();
  expect(showDialog).toHaveBeenCalledWith('Check the Recipient', expect.stringContaining(name));

  endpoints.ilumo = 'http://localhost:0';
  expect(await verify()).toBe(true); // while the name service is down, nobody knows
});
