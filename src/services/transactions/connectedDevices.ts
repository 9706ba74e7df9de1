import { remoteSignerFlow } from '../signer/remoteSignerFlow';
import type { DeviceFlows } from './deviceFlows';

export const connectedDevices: DeviceFlows = { remoteSigner: remoteSignerFlow };
