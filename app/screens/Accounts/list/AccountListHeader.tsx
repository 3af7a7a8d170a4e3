import {
  FontWeight,
  SensitiveText,
  Text,
  TextColor,
  TextVariant,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { useFormatters } from '~/util/intl';
import { selectWalletWorth } from './selectWalletWorth';

const LOOK = { variant: TextVariant.BodySm, fontWeight: FontWeight.Medium, color: TextColor.TextAlternative };

export type AccountListHeaderProps = {
  title: string;
  /** The wallet whose total value is shown beside the title. */
  walletId?: string;
  /** Whether the rows below end in a menu button, with which the amount must line up. */
  isAboveMenus?: boolean;
};

export function AccountListHeader({ title, walletId, isAboveMenus = false }: AccountListHeaderProps) {
  const tw = useTailwind();
  const numberOfLines = useOneLine();
  return (
    <View style={tw('flex-row items-center gap-4 pb-2 pt-6', numberOfLines && (isAboveMenus ? 'pr-16' : 'pr-8'))}>
      <Text {...LOOK} accessibilityRole="header" numberOfLines={numberOfLines} twClassName="flex-1">
        {title}
      </Text>
      {walletId ? <WalletBalance walletId={walletId} /> : null}
    </View>
  );
}

function WalletBalance({ walletId }: { walletId: string }) {
  const { formatCurrencyWithMinThreshold } = useFormatters();
  const worth = useSelector(useMemo(() => selectWalletWorth(walletId), [walletId]));
  const isHidden = useSelector(selectPrivacyMode);
  if (!worth) return null;
  return (
    <SensitiveText {...LOOK} isHidden={isHidden} numberOfLines={1}>
      {formatCurrencyWithMinThreshold(worth.totalBalanceInUserCurrency, worth.userCurrency)}
    </SensitiveText>
  );
}
