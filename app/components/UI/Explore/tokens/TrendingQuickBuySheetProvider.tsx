import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { Keyboard, View } from 'react-native';
import { QuickBuy, type QuickBuyTarget } from '~/components/UI/QuickBuy';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { toQuickBuyTarget } from './QuickTradeButton';

/** Where a purchase started, as analytics names it. */
export type ExploreQuickBuySource =
  'explore_search' | 'explore_crypto' | 'explore_now' | 'explore_rwas' | 'explore_stocks';

type QuickBuySheet = {
  isOpen: boolean;
  open: (token: TrendingRowAsset) => void;
  close: () => void;
};

const SheetContext = createContext<QuickBuySheet | undefined>(undefined);

/** Opens the sheet that buys a token, above the current screen. */
export function TrendingQuickBuySheetProvider({
  source,
  children,
}: {
  source: ExploreQuickBuySource;
  children: ReactNode;
}) {
  const [target, setTarget] = useState<QuickBuyTarget>();
  const [marketCap, setMarketCap] = useState<number>();
  const sheet = useMemo(
    () => ({
      isOpen: target !== undefined,
      open(token: TrendingRowAsset) {
        setMarketCap(token.marketCap || undefined);
        setTarget(toQuickBuyTarget(token));
      },
      close: () => setTarget(undefined),
    }),
    [target],
  );
  return (
    <SheetContext.Provider value={sheet}>
      <View style={{ flex: 1 }}>
        {children}
        <QuickBuy.Root
          isVisible={sheet.isOpen}
          target={target}
          onClose={sheet.close}
          analyticsContext={{ source, marketCap }}
        />
      </View>
    </SheetContext.Provider>
  );
}

export function useTrendingQuickBuySheet(): QuickBuySheet {
  const sheet = useContext(SheetContext);
  if (!sheet) throw new Error('useTrendingQuickBuySheet must be used within a TrendingQuickBuySheetProvider');
  return sheet;
}

/** Keeps the search keyboard and the sheet from covering each other. */
export function useQuickBuySearchKeyboard(isSheetOpen: boolean, onKeyboardShown: () => void): void {
  useEffect(() => {
    if (isSheetOpen) Keyboard.dismiss();
  }, [isSheetOpen]);
  const answer = useEffectEvent(() => {
    if (isSheetOpen) onKeyboardShown();
  });
  useEffect(() => {
    const subscription = Keyboard.addListener('keyboardDidShow', () => answer());
    return () => subscription.remove();
  }, []);
}
