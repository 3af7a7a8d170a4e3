export { ExperienceEnhancerModal } from './ExperienceEnhancerModal';
export { marketingConsentSheet, pna25Sheet, usePna25BottomSheet } from './homeSheets';
export { Pna25BottomSheet } from './Pna25BottomSheet';
export { navigateToSupportConsent, useSupportConsent } from './supportConsent';
export { useBrazeIdentity } from './useBrazeIdentity';
export { useCanonicalProfileIdTrait } from './useCanonicalProfileIdTrait';
