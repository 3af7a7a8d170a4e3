import type { CardTransaction } from '@nembra/card-controller';
import { memo, useCallback, useMemo } from 'react';
import { cardTransactionDisplayInfo } from './describe';
import { MoneyActivityRowView } from './MoneyActivityRowView';

type CardTransactionRowProps = {
  transaction: CardTransaction;
  onPress?: (transaction: CardTransaction) => void;
  privacyMode: boolean;
};

/** A card purchase that is known only from the issuer, not from the chain. */
export const CardTransactionRow = memo(function CardTransactionRow({
  transaction,
  onPress,
  privacyMode,
}: CardTransactionRowProps) {
  const display = useMemo(() => cardTransactionDisplayInfo(transaction), [transaction]);
  const press = useCallback(() => onPress?.(transaction), [onPress, transaction]);
  return (
    <MoneyActivityRowView id={transaction.id} display={display} privacyMode={privacyMode} onPress={onPress && press} />
  );
});
