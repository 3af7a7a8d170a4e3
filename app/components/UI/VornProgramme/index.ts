export { CollapsibleSection, type CollapsibleSectionProps } from './CollapsibleSection';
export { CommunityRuler } from './CommunityRuler';
export { describeVornError } from './describeVornError';
export { getCommunityProgress } from './getCommunityProgress';
export { LoadNotice } from './LoadNotice';
export { VornProgrammeSelectorsIDs } from './testIds';
export { useVornBalances } from './useVornBalances';
export { useVornConnection, type VornConnection } from './useVornConnection';
export { useVornFiat } from './useVornFiat';
export {
  getVornQueryScope,
  useVornPrivatePoints,
  useVornQuery,
  useVornScopeChange,
  type VornQuerySubject,
} from './useVornQuery';
export { useVornService } from './useVornService';
export { useVornTeam } from './useVornTeam';
export { useVornWalletDiscovery } from './useVornWalletDiscovery';
export { VornConnectionNotice } from './VornConnectionNotice';
export { VornPage, type VornPageContext } from './VornPage';
export { VornPageFooter } from './VornPageFooter';
export { VornPaymentNotice } from './VornPaymentNotice';
export { VornTokenIcon } from './VornTokenIcon';
