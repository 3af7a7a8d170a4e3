import { useDispatch } from 'react-redux';
import { setSourceAmount } from '~/actions/bridge';
import type { LatestBalance } from '~/hooks/useLatestBalance';
import {
  GasSponsoredBanner,
  InsufficientNativeReserveBanner,
  MissingQuoteAndAssetsPriceBanner,
  MissingQuotePriceDataBanner,
  QuoteErrorBanner,
} from './quoteBanners';
import { SwapsBanners } from './SwapsBanners';
import { BlockaidErrorBanner, HardwareWalletSolanaSignUnsupportedBanner, TokenWarningBanner } from './securityBanners';

/** The banners of the market tab, the most serious first. */
export function SwapsBannerList({
  location,
  latestSourceBalance,
}: {
  location: string | undefined;
  latestSourceBalance: LatestBalance | undefined;
}) {
  const dispatch = useDispatch();
  return (
    <SwapsBanners
      latestSourceAtomicBalance={latestSourceBalance?.atomicBalance}
      location={location}
      onAdjustSourceAmount={(amount) => dispatch(setSourceAmount(amount))}
    >
      <BlockaidErrorBanner />
      <TokenWarningBanner />
      <HardwareWalletSolanaSignUnsupportedBanner />
      <QuoteErrorBanner />
      <MissingQuotePriceDataBanner />
      <MissingQuoteAndAssetsPriceBanner />
      <InsufficientNativeReserveBanner />
      <GasSponsoredBanner />
    </SwapsBanners>
  );
}
