export {
  buildPortfolioUrl,
  getHost,
  getMaskedUrl,
  getOrigin,
  isDisallowedExplicitPort,
  prefixUrlWithProtocol,
  readSiteAddress,
  SEARCH_ENGINES,
  type SiteAddress,
  sanitizeUrlInput,
  toPageUrl,
  toSecurePageUrl,
} from './addresses';
export { allowLinkOpen, getAlertMessage, protocolAllowList, trustedProtocolToDeeplink } from './protocols';
