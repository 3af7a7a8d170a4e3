export {
  getAdapter,
  getAllAdapters,
  getAllRegisteredNamespaces,
  handleRequestByAdapter,
  registerAdapter,
} from './adapters';
export { walletConnect } from './channel';
export { connectWithWC } from './connectWithWC';
export { getHostname, normalizeDappUrl } from './urls';
export { WC2Manager } from './WC2Manager';
