import type { CardFundingToken } from '@nembra/card-controller';
import { type BottomSheetRef, Button, ButtonVariant, Input, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { SpendingLimitSelectors as ids } from '../testIds';
import { getLimitUnit } from './limitAmounts';
import { sanitizeCustomLimit } from './sanitizeCustomLimit';
import { findAmountProblem, type Limit } from './useSpendingLimit';

type LimitSheetProps = {
  token: CardFundingToken;
  limit: Limit;
  onChange(limit: Limit): void;
  onClose(): void;
};

/** Asks how much the card may spend. */
export function LimitSheet({ token, limit, onChange, onClose }: LimitSheetProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [amount, setAmount] = useState(limit?.type === 'amount' ? limit.amount : '');
  const [problem, setProblem] = useState<string>();
  const unit = getLimitUnit(token);
  const close = () => sheet.current?.onCloseBottomSheet();
  const confirm = () => {
    const found = findAmountProblem(amount, unit);
    setProblem(found);
    if (found) return;
    onChange({ type: 'amount', amount });
    close();
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('card.card_spending_limit.limit_label')}
      onClose={onClose}
      footer={
        <>
          <Button isFullWidth onPress={confirm} testID="spending-limit-set-button">
            {strings('card.card_spending_limit.set')}
          </Button>
          <Button
            isFullWidth
            variant={ButtonVariant.Secondary}
            onPress={() => {
              onChange({ type: 'none' });
              close();
            }}
            testID="spending-limit-none-button"
          >
            {strings('card.card_spending_limit.no_limit')}
          </Button>
        </>
      }
    >
      <View style={tw('gap-4')}>
        <LabeledField label={strings('card.card_spending_limit.amount_label')} error={problem}>
          <Input
            value={withDecimalMark(locale, amount)}
            onChangeText={(text) => {
              setProblem(undefined);
              setAmount(sanitizeCustomLimit(text));
            }}
            accessibilityLabel={strings('card.card_spending_limit.amount_label')}
            autoFocus
            inputMode="decimal"
            isError={problem !== undefined}
            endAccessory={<Text color={TextColor.TextAlternative}>{unit.symbol}</Text>}
            onSubmitEditing={confirm}
            testID={ids.LIMIT_INPUT}
          />
        </LabeledField>
        <Text color={TextColor.TextAlternative}>{strings('card.card_spending_limit.no_limit_text')}</Text>
      </View>
    </TitledSheet>
  );
}
