import {
  Box,
  HelpText,
  HelpTextSeverity,
  Input,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTextScale,
} from '@nembra/design-system';
import { useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, type TextInput, type TextInputKeyPressEvent, useWindowDimensions } from 'react-native';
import { strings } from '~/locales/i18n';
import { checkValidSeedWord, getWordsStartingWith, isFirstInput, SPACE_CHAR, suggestSeedWords } from '~/util/mnemonic';
import { ScreenshotDeterrent } from '../ScreenshotDeterrent';
import { SrpInputGridSelectorsIDs } from '../testIds';
import { changeWord, type PhraseEdit, removeEmptyWord } from './editPhrase';
import { SrpWordSuggestions } from './SrpWordSuggestions';

const NUM_COLUMNS = 3;
/** Minimum window width in which the longest recovery words fit into all columns. */
const MIN_WIDTH = 400;

/** The keyboard must not learn, correct or autofill secret words. */
export const SECRET_FIELD = {
  autoCapitalize: 'none',
  autoComplete: 'off',
  autoCorrect: false,
  spellCheck: false,
  importantForAutofill: 'no',
  keyboardType: 'visible-password',
} as const;

export type SrpInputGridProps = {
  /** One entry for each field. */
  seedPhrase: readonly string[];
  onSeedPhraseChange: (words: string[]) => void;
  /** Error that concerns the phrase as a whole. */
  error?: string;
  isDisabled?: boolean;
  testID?: string;
  testIDs?: Record<keyof typeof SrpInputGridSelectorsIDs, string>;
};

/**
 * Input for a recovery phrase, word by word or pasted at once. It marks words that are not in the word list, and
 * suggests similar ones.
 */
export function SrpInputGrid({
  seedPhrase,
  onSeedPhraseChange,
  error,
  isDisabled,
  testID,
  testIDs = SrpInputGridSelectorsIDs,
}: SrpInputGridProps) {
  const words = seedPhrase.length > 0 ? seedPhrase : [''];
  // Each word must be fully visible.
  const isNarrow = useWindowDimensions().width < MIN_WIDTH * useTextScale();
  const columns = useIsTextEnlarged() || isNarrow ? NUM_COLUMNS - 1 : NUM_COLUMNS;
  const inputs = useRef<(TextInput | null)[]>([]);
  const nextFocus = useRef<number>(undefined);
  // Stays set when the field loses focus, because pressing a suggestion may remove it.
  const [typingIndex, setTypingIndex] = useState<number>();

  // Move the focus before the next key press, which would otherwise go into the previous field.
  useLayoutEffect(() => {
    if (nextFocus.current !== undefined) inputs.current[nextFocus.current]?.focus();
    nextFocus.current = undefined;
  });

  const apply = ({ words: changed, focus }: PhraseEdit) => {
    nextFocus.current = focus;
    setTypingIndex(focus);
    if (focus === undefined) Keyboard.dismiss();
    onSeedPhraseChange(changed);
  };
  const finishWord = (index: number, word: string) => apply(changeWord(words, index, word + SPACE_CHAR));
  const handleKey = (index: number, event: TextInputKeyPressEvent) => {
    const edit = event.nativeEvent.key === 'Backspace' ? removeEmptyWord(words, index) : undefined;
    if (!edit) return;
    event.preventDefault();
    apply(edit);
  };

  const fields = words.map((word, index) => {
    const isUnknown = word !== '' && !checkValidSeedWord(word);
    const isUnfinished = isUnknown && index === typingIndex && getWordsStartingWith(word).length > 0;
    return { word, index, isUnfinished, isWrong: isUnknown && !isUnfinished };
  });
  const helped = fields.find(({ isUnfinished }) => isUnfinished) ?? fields.find(({ isWrong }) => isWrong);
  const problem = helped?.isWrong ? strings('import_from_seed.unknown_word', { number: helped.index + 1 }) : error;

  const propsOf = (index: number) => ({
    ...SECRET_FIELD,
    ref: (input: TextInput | null) => {
      inputs.current[index] = input;
    },
    value: words[index],
    isDisabled,
    onChangeText: (text: string) => apply(changeWord(words, index, text)),
    onKeyPress: (event: TextInputKeyPressEvent) => handleKey(index, event),
    onFocus: () => setTypingIndex(index),
  });

  return (
    <Box gap={3} testID={testID}>
      <ScreenshotDeterrent />
      {isFirstInput(words) ? (
        <Input
          {...propsOf(0)}
          multiline
          isError={fields[0]?.isWrong}
          testID={testIDs.FIRST_INPUT}
          accessibilityLabel={strings('import_from_seed.phrase_label')}
          placeholder={strings('import_from_seed.phrase_placeholder')}
          twClassName="min-h-40 items-stretch py-1"
          inputStyle={{ textAlignVertical: 'top' }}
        />
      ) : (
        <Box twClassName="-m-1 flex-row flex-wrap">
          {fields.map(({ word, index, isWrong }) => (
            <Box key={index} twClassName={`w-1/${columns} p-1`}>
              <Input
                {...propsOf(index)}
                isError={isWrong}
                submitBehavior="submit"
                returnKeyType="next"
                onSubmitEditing={() => finishWord(index, word)}
                maxFontSizeMultiplier={1.2}
                testID={`${testIDs.FIELD}${index}`}
                accessibilityLabel={strings('import_from_seed.word_label', { number: index + 1 })}
                twClassName={`gap-1 pl-2 pr-1 ${isWrong ? 'bg-error-muted' : ''}`}
                startAccessory={
                  <Text
                    variant={TextVariant.BodyXs}
                    color={TextColor.TextAlternative}
                    maxFontSizeMultiplier={1.2}
                    twClassName="min-w-4.5"
                    aria-hidden
                  >
                    {index + 1}
                  </Text>
                }
              />
            </Box>
          ))}
        </Box>
      )}
      {problem ? (
        <HelpText severity={HelpTextSeverity.Danger} testID={testIDs.ERROR}>
          {problem}
        </HelpText>
      ) : null}
      {helped ? (
        <SrpWordSuggestions words={suggestSeedWords(helped.word)} onPick={(word) => finishWord(helped.index, word)} />
      ) : null}
    </Box>
  );
}
