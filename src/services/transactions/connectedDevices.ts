/*
 * Gathers the flows of both device kinds under the keys of `DeviceFlows`.
 */
import { remoteSignerFlow } from '../signer/remoteSignerFlow';
import type { DeviceFlows } from './deviceFlows';
import { ledgerFlow } from './ledgerFlow';

export const connectedDevices: DeviceFlows = {
  ledger: ledgerFlow,
  remoteSigner: remoteSignerFlow,
};
