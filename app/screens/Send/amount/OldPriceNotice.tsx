import { HelpText } from '@nembra/design-system';
import { formatAddressToAssetId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import { selectIsPriceOld } from '~/selectors/assets/holdingsStatus';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { describeTime } from '~/util/describeTime';
import type { SendAsset } from '../types';

/** Warns that the price is old: an amount typed in the user's currency would be converted wrongly. */
export function OldPriceNotice({ asset }: { asset: SendAsset }) {
  const assetId = formatAddressToAssetId(asset.address, asset.chainId);
  const asksForPrices = useSelector(selectBasicFunctionalityEnabled);
  const pricedAt = useSelector((state: RootState) =>
    assetId && selectIsPriceOld(state, assetId) ? selectAssetsPrice(state)[assetId]?.lastUpdated : undefined,
  );
  if (pricedAt === undefined) return null;
  return (
    <HelpText severity="warning">
      {strings(asksForPrices ? 'homepage.prices_old' : 'homepage.prices_off_old', { when: describeTime(pricedAt) })}
    </HelpText>
  );
}
