import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { Button } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import {
  ActivityDetailsSelectorsIDs,
  ActivityDetailsStandardTemplate,
  TransactionDetailsHero,
} from '~/components/UI/Activity';
import { strings } from '~/locales/i18n';
import { selectKusdConversionEnabledFlag } from '~/selectors/featureFlagController/kusd';
import { selectIsKusdConversionGeoEligible } from '~/selectors/kusd';
import { AppLogger } from '~/util/logger';
import { initiateCustomConversion } from '../conversion/initiateConversion';

/** Result and costs of a conversion to kUSD, with a button to convert more of the same token. */
export function KusdConversionDetails({ item }: { item: ActivityItem }) {
  const isEnabled = useSelector(selectKusdConversionEnabledFlag);
  const isOffered = useSelector(selectIsKusdConversionGeoEligible) && isEnabled && item.status !== 'pending';
  const { chainId, tokenAddress: address } = getLocalGroup(item)?.primaryTransaction.nembraPay ?? {};
  const convertAgain =
    isOffered && chainId && address
      ? () =>
          void initiateCustomConversion({ preferredPaymentToken: { address, chainId } }).catch((error) =>
            AppLogger.error(error, '[kUSD Conversion] Failed to initiate conversion'),
          )
      : undefined;
  return (
    <ActivityDetailsStandardTemplate
      item={item}
      header={<TransactionDetailsHero item={item} />}
      actions={
        convertAgain ? (
          <Button size="lg" isFullWidth onPress={convertAgain} testID={ActivityDetailsSelectorsIDs.DO_IT_AGAIN_BUTTON}>
            {strings('activity_details.convert_again')}
          </Button>
        ) : null
      }
    />
  );
}
