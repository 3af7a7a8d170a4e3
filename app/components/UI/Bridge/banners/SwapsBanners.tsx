import { useTailwind } from '@nembra/design-system';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectSourceAmount } from '~/selectors/bridge';
import { SwapsBannersSelectorsIDs } from '../testIds';

type SwapsBannersData = {
  latestSourceAtomicBalance: bigint | undefined;
  /** Where the swap was started, for analytics. */
  location: string | undefined;
  /** Called with an amount (in whole tokens) that can be sent. */
  onAdjustSourceAmount(amount: string): void;
};

const SwapsBannersContext = createContext<(SwapsBannersData & { sourceAmount: string | undefined }) | undefined>(
  undefined,
);

/** A column of banners about the trade. Each banner decides itself whether it is shown. */
export function SwapsBanners({
  children,
  latestSourceAtomicBalance,
  location,
  onAdjustSourceAmount,
}: SwapsBannersData & { children: ReactNode }) {
  const tw = useTailwind();
  const sourceAmount = useSelector(selectSourceAmount);
  const data = useMemo(
    () => ({ sourceAmount, latestSourceAtomicBalance, location, onAdjustSourceAmount }),
    [sourceAmount, latestSourceAtomicBalance, location, onAdjustSourceAmount],
  );
  return (
    <SwapsBannersContext value={data}>
      <View testID={SwapsBannersSelectorsIDs.CONTAINER} style={tw('mx-4 gap-3')}>
        {children}
      </View>
    </SwapsBannersContext>
  );
}

export function useSwapsBannersContext() {
  const data = useContext(SwapsBannersContext);
  if (!data) throw new Error('useSwapsBannersContext must be used within SwapsBanners');
  return data;
}
