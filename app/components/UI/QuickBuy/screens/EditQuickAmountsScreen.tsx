/*
 * Lets the user change the quick amounts offered for buying and for selling. The fields hold plain
 * text in local state; each render parses it into numbers and validates both lists, and the
 * outcome drives the field errors and the save button. The stored amounts change only when save is
 * pressed, so going back or closing drops the edits.
 */
import { Button, ButtonSize, HelpText, Input, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { readQuickAmount, validateQuickBuyEditAmounts } from '../amounts/quickAmounts';
import { useQuickBuyContext } from '../QuickBuyContext';
import { QuickBuySelectorsIDs as IDs } from '../testIds';
import { QuickBuySubScreenHeader } from './pieces';

export function EditQuickAmountsScreen() {
  const tw = useTailwind();
  const { quickAmounts, goBack, onClose } = useQuickBuyContext();
  const { amounts, context, save } = quickAmounts;
  // Filled from the stored amounts on the first render only. Text is kept instead of numbers so
  // that unfinished input such as "1." is not rewritten while the user types.
  const [texts, setTexts] = useState({
    buy: amounts.buyAmounts.map(String),
    sell: amounts.sellPercents.map(String),
  });
  // Parsing keeps the order and length of the fields, so an error at index 1 belongs to the second
  // field of its list.
  const next = { buyAmounts: texts.buy.map(readQuickAmount), sellPercents: texts.sell.map(readQuickAmount) };
  // Both lists go through one validation with one isValid, which governs the single save button
  // for buying and selling together.
  const { buyErrors, sellErrors, isValid } = validateQuickBuyEditAmounts(next.buyAmounts, next.sellPercents, context);
  const errors = { buy: buyErrors, sell: sellErrors };
  const titles = {
    buy: strings('quick_buy.edit_buy', { currency: context.currency.toUpperCase() }),
    sell: strings('quick_buy.edit_sell'),
  };

  return (
    <View style={tw('gap-5')}>
      <QuickBuySubScreenHeader title={strings('quick_buy.edit_amounts')} onBack={goBack} onClose={onClose} />
      {(['buy', 'sell'] as const).map((mode) => (
        <View key={mode} style={tw('gap-2')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {titles[mode]}
          </Text>
          <View style={tw('flex-row gap-2')}>
            {texts[mode].map((text, index) => {
              // Looked up by position. A falsy entry means the field has no error and gets no help
              // text.
              const error = errors[mode][index];
              return (
                // biome-ignore lint/suspicious/noArrayIndexKey: the fields have a fixed order, only their texts change.
                <View key={index} style={tw('flex-1 gap-1')}>
                  <Input
                    value={text}
                    inputMode="decimal"
                    accessibilityLabel={`${titles[mode]}, ${index + 1}`}
                    isError={Boolean(error)}
                    onChangeText={(value) =>
                      setTexts({ ...texts, [mode]: texts[mode].map((old, at) => (at === index ? value : old)) })
                    }
                    testID={IDs.editField(mode, index)}
                  />
                  {error ? <HelpText severity="danger">{strings(`quick_buy.edit_problems.${error}`)}</HelpText> : null}
                </View>
              );
            })}
          </View>
        </View>
      ))}
      <Button
        size={ButtonSize.Lg}
        isFullWidth
        isDisabled={!isValid}
        onPress={() => {
          // Stores both lists as parsed in this render, then leaves. The button is disabled while
          // isValid is false, so this runs only with lists that passed the validation.
          save(next);
          goBack();
        }}
      >
        {strings('quick_buy.save')}
      </Button>
    </View>
  );
}
