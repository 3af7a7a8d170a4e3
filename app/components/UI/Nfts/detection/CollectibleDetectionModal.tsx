import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { NftTestIds } from '../testIds';
import { useAllowNftDetection } from './useAllowNftDetection';

/** Banner above the grid that offers to find NFTs automatically. */
export function CollectibleDetectionModal() {
  const allow = useAllowNftDetection();
  return (
    <BannerAlert
      severity="neutral"
      description={strings('wallet.nfts_autodetection_desc')}
      actionButtonLabel={strings('wallet.nfts_autodetection_cta')}
      actionButtonOnPress={allow}
      actionButtonProps={{ testID: NftTestIds.BANNER_BUTTON }}
      testID={NftTestIds.BANNER}
    />
  );
}
