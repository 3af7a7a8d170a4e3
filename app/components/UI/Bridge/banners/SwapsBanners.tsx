import { useTailwind } from '@nembra/design-system';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectSourceAmount } from '~/selectors/bridge';
import { SwapsBannersSelectorsIDs } from '../testIds';

type SwapsBannersData = {
  latestSourceAtomicBalance: bigint | undefined;
  /** Where the swap began, for analytics. */
  location: string | undefined;
  /** Takes an amount in whole tokens that can leave. */
  onAdjustSourceAmount(amount: string): void;
};

const SwapsBannersContext = createContext<(SwapsBannersData & { sourceAmount: string | undefined }) | undefined>(
  undefined,
);

/** A column of notes on the trade. Each decides by itself whether it shows. */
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
