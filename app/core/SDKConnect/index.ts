export { sdkConnectChannel, startSDKConnect } from './channel';
export type { IncomingConnection } from './DeeplinkProtocolService';
export { getSDKConnect } from './holder';
export { parseOriginatorInfo } from './parseOriginatorInfo';
