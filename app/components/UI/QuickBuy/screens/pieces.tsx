/*
 * Small building blocks shared by the quick buy screens: the header of the inner screens, the
 * countdown around a quote, a banner for a blocked account and a wrapper that blocks input. They
 * take their data through props and do not read the sheet's context.
 */
import {
  BannerAlert,
  ButtonIcon,
  ButtonIconSize,
  QuoteCountdown,
  Text,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { QuickBuySelectorsIDs as IDs } from '../testIds';

/**
 * Back and close are separate: back is up to the calling screen, close is meant for the whole
 * sheet.
 */
export function QuickBuySubScreenHeader({
  title,
  onBack,
  onClose,
}: {
  title: string;
  onBack(): void;
  onClose(): void;
}) {
  const tw = useTailwind();
  const size = ButtonIconSize.Md;
  return (
    <View style={tw('flex-row items-center justify-between')}>
      <ButtonIcon
        iconName="ArrowLeft"
        size={size}
        accessibilityLabel={strings('quick_buy.back')}
        onPress={onBack}
        testID={IDs.BACK}
      />
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
        {title}
      </Text>
      <ButtonIcon
        iconName="Close"
        size={size}
        accessibilityLabel={strings('quick_buy.close')}
        onPress={onClose}
        testID={IDs.CLOSE}
      />
    </View>
  );
}

/** The time until new quotes arrive, shown below the present quote. */
export function QuickBuyQuoteCountdown({
  quotesLastFetchedAt,
  quoteRefreshRateMs,
  children,
}: {
  quotesLastFetchedAt: number | undefined;
  quoteRefreshRateMs: number;
  children?: ReactNode;
}) {
  // Before the first fetch there is no expiry to count towards, so the children are hidden too.
  if (quotesLastFetchedAt === undefined) return null;
  // Quotes fetched at 1,000,000 with a refresh rate of 30,000 expire at 1,030,000.
  return (
    <QuoteCountdown
      expiresAt={quotesLastFetchedAt + quoteRefreshRateMs}
      lifeMs={quoteRefreshRateMs}
      describe={({ clock }) => strings('quick_buy.new_quote_in', { clock })}
    >
      {children}
    </QuoteCountdown>
  );
}

export function QuickBuyBanners({ isHardwareSolanaBlocked }: { isHardwareSolanaBlocked: boolean }) {
  if (!isHardwareSolanaBlocked) return null;
  return <BannerAlert severity="danger" description={strings('bridge.hardware_wallet_not_supported_solana')} />;
}

export function QuickBuyDisabledSection({
  isDisabled,
  testID = IDs.DISABLED_SECTION,
  children,
}: {
  isDisabled: boolean;
  testID?: string;
  children: ReactNode;
}) {
  const tw = useTailwind();
  // The enabled state adds no wrapper, so switching changes the tree and the content mounts anew.
  // State that has to last belongs outside the children, as isTyping does in the context.
  if (!isDisabled) return children;
  return (
    <View pointerEvents="none" aria-disabled testID={testID} style={tw('opacity-50')}>
      {children}
    </View>
  );
}
