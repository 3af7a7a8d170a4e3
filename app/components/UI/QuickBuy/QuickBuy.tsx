import { BottomSheet, type BottomSheetRef, useTailwind } from '@nembra/design-system';
import { type ReactElement, type ReactNode, useRef } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useGoBackOnTop } from '~/component-library/components/BottomSheets/useGoBackOnTop';
import { strings } from '~/locales/i18n';
import { QuickBuyContext } from './QuickBuyContext';
import { Amount, AmountScreen, Footer, Toolbar } from './screens/AmountScreen';
import { EditQuickAmountsScreen } from './screens/EditQuickAmountsScreen';
import {
  PriceImpactConfirmScreen,
  QuoteDetailsScreen,
  SelectQuoteScreen,
  SlippageSheets,
} from './screens/QuoteScreens';
import { QuickBuyTokenSelectScreen } from './screens/TokenSelectScreen';
import { QuickBuySelectorsIDs } from './testIds';
import { type QuickBuyParams, type QuickBuyScreen, TOP_TRADERS_QUICK_BUY_FEATURES } from './types';
import { useQuickBuySheet } from './useQuickBuySheet';

type RootProps = Omit<QuickBuyParams, 'target'> & {
  isVisible: boolean;
  target: QuickBuyParams['target'] | undefined;
  onClose(): void;
  /** Replaces the sheet's own screens. */
  children?: ReactNode;
};

/** A sheet for buying or selling one token without leaving the present screen. */
export function QuickBuyRoot({ isVisible, target, features = TOP_TRADERS_QUICK_BUY_FEATURES, ...props }: RootProps) {
  if (!isVisible || !target) return null;
  return <QuickBuyRootInner {...props} target={target} features={features} />;
}

type InnerProps = Omit<RootProps, 'isVisible'> & Required<Pick<QuickBuyParams, 'target' | 'features'>>;

function QuickBuyRootInner({ onClose, children, ...options }: InnerProps) {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  const bottomSheet = useRef<BottomSheetRef>(null);
  const sheet = useQuickBuySheet({ ...options, onClose: () => bottomSheet.current?.onCloseBottomSheet() });
  const { activeScreen, target, tradeMode } = sheet;
  return (
    <QuickBuyContext.Provider value={sheet}>
      <BottomSheet
        ref={bottomSheet}
        goBack={useGoBackOnTop(onClose)}
        accessibilityLabel={`${strings(`quick_buy.${tradeMode}`)} ${target.tokenSymbol}`}
        testID={QuickBuySelectorsIDs.SHEET}
      >
        <View style={[tw('shrink'), { maxHeight: height * 0.88 }]}>
          <ScrollView contentContainerStyle={tw('px-6 pt-1')} keyboardShouldPersistTaps="handled">
            {renderActiveScreen(activeScreen, children)}
          </ScrollView>
          {activeScreen === 'amount' && !children ? (
            <View style={tw('px-6 pt-4')}>
              <Footer />
            </View>
          ) : null}
        </View>
      </BottomSheet>
      <SlippageSheets />
    </QuickBuyContext.Provider>
  );
}

const SCREENS: Partial<Record<string, () => ReactElement | null>> = {
  editQuickAmounts: EditQuickAmountsScreen,
  payWith: QuickBuyTokenSelectScreen,
  quoteDetails: QuoteDetailsScreen,
  selectQuote: SelectQuoteScreen,
  priceImpactConfirm: PriceImpactConfirmScreen,
} satisfies Partial<Record<QuickBuyScreen, () => ReactElement | null>>;

export function renderActiveScreen(activeScreen: string, replacement?: ReactNode): ReactNode {
  if (replacement) return replacement;
  const Screen = SCREENS[activeScreen] ?? AmountScreen;
  return <Screen />;
}

export const QuickBuy = { Root: QuickBuyRoot, AmountScreen, Toolbar, Amount, Footer };
