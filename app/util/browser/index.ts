export {
  getHost,
  getOrigin,
  isDisallowedExplicitPort,
  prefixUrlWithProtocol,
  readSiteAddress,
  SEARCH_ENGINES,
  sanitizeUrlInput,
  toPageUrl,
  toSecurePageUrl,
} from './addresses';
export { allowLinkOpen, getAlertMessage, protocolAllowList, trustedProtocolToDeeplink } from './protocols';
