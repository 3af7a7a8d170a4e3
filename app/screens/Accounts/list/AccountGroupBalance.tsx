import { FontWeight, SensitiveText, TextColor } from '@nembra/design-system';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { usePatience } from '~/hooks/usePatience';
import { selectBalanceByAccountGroup } from '~/selectors/assets/balances';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { useFormatters } from '~/util/intl';
import { AccountCellIds } from '../testIds';
import { selectIsGroupRead, selectIsValued } from './valueKnowledge';

/**
 * An account's value on the enabled networks. Nothing is shown until its balances and prices are loaded, because "0" or
 * a part of the value would be wrong.
 */
export function AccountGroupBalance({ groupId }: { groupId: string }) {
  const { formatCurrencyWithMinThreshold } = useFormatters();
  const selectBalance = useMemo(() => selectBalanceByAccountGroup(groupId), [groupId]);
  const { totalBalanceInUserCurrency: total, userCurrency } = useSelector(selectBalance);
  const isKnown = useSelector((state: RootState) => selectIsValued(state, groupId, total));
  const isRead = useSelector((state: RootState) => selectIsGroupRead(state, groupId));
  const isAwaited = usePatience(!isRead && groupId);
  const isHidden = useSelector(selectPrivacyMode);
  if (!isKnown || isAwaited) return null;

  return (
    <View pointerEvents="none">
      <SensitiveText
        isHidden={isHidden}
        fontWeight={FontWeight.Medium}
        color={total > 0 && !isHidden ? TextColor.TextDefault : TextColor.TextAlternative}
        numberOfLines={1}
        // Any larger, an amount of nine digits would be cut.
        maxFontSizeMultiplier={1.5}
        testID={AccountCellIds.BALANCE}
      >
        {formatCurrencyWithMinThreshold(total, userCurrency)}
      </SensitiveText>
    </View>
  );
}
