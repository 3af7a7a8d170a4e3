/*
 * Draws the check of the written copy: a grid with all positions of the phrase, and the missing
 * words to put into its gaps. The components keep no state of their own. A press computes a new
 * check with `pressCell` or `pressChoice` and hands it to `onChange`, so the parent must store it
 * and give the same check to both components. Positions and choices are identified by index,
 * because a phrase may repeat a word.
 */
import {
  Box,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useIsWindowShort,
  useTailwind,
} from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ManualBackUpStepsSelectorsIDs as IDs } from '../testIds';
import { findPlacement, getPlacedWord, getTargetGap, pressCell, pressChoice, type WordCheck } from './wordCheck';

type WordCheckProps = { check: WordCheck; onChange: (check: WordCheck) => void };

/** All positions of the phrase, with its gaps. */
export function WordCheckGrid({ check, onChange }: WordCheckProps) {
  const isWindowShort = useIsWindowShort();
  // Twelve words take four rows of three, or six rows of two when the text is enlarged.
  const width = useIsTextEnlarged() ? 'w-1/2' : 'w-1/3';
  // The negative margin cancels the horizontal padding of the outer cells, so the grid lines up
  // with the content around it.
  return (
    <Box twClassName="-m-1.5 flex-row flex-wrap">
      {[...check.words.keys()].map((position) => (
        <Box key={position} twClassName={`${width} px-1.5 ${isWindowShort ? 'py-1' : 'py-1.5'}`}>
          <Cell check={check} onChange={onChange} position={position} />
        </Box>
      ))}
    </Box>
  );
}

/** The missing words to choose from. */
export function WordChoices({ check, onChange }: WordCheckProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  // Positions count from 0 but are shown from 1, so a target of 4 asks for word 5. The text is a
  // live region, which lets a screen reader announce the next number after a press.
  const target = getTargetGap(check);
  return (
    <Box gap={3}>
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={TextColor.TextAlternative}
        accessibilityLiveRegion="polite"
      >
        {target === undefined
          ? strings('manual_backup_step_2.choices')
          : strings('manual_backup_step_2.word_is', { number: target + 1 })}
      </Text>
      <Box twClassName={`flex-row gap-3 ${isEnlarged ? 'flex-wrap' : ''}`} testID={IDs.MISSING_WORDS}>
        {[...check.choices.entries()].map(([choice, word]) => {
          // Compared with undefined because a choice may be placed at position 0, which is falsy.
          // A used choice stays pressable, since pressing it again takes it out of its gap.
          const isUsed = findPlacement(check, choice) !== undefined;
          return (
            <Touchable
              key={choice}
              aria-selected={isUsed}
              onPress={() => onChange(pressChoice(check, choice))}
              style={tw(
                'min-h-12 items-center justify-center rounded-xl',
                isEnlarged ? 'grow px-4' : 'flex-1',
                isUsed ? 'border border-muted' : 'bg-section',
              )}
              pressedStyle={tw('opacity-70')}
              testID={`${isUsed ? IDs.WORD_ITEM_USED : IDs.WORD_ITEM_MISSING}-${choice}`}
            >
              <Text
                fontWeight={FontWeight.Medium}
                color={isUsed ? TextColor.TextAlternative : undefined}
                maxFontSizeMultiplier={isEnlarged ? undefined : 1.2}
              >
                {word}
              </Text>
            </Touchable>
          );
        })}
      </Box>
    </Box>
  );
}

function Cell({ check, onChange, position }: WordCheckProps & { position: number }) {
  const tw = useTailwind();
  const isWindowShort = useIsWindowShort();
  // At this scale, the longest word still fits into half of a small phone's width, or into a third.
  const largestScale = useIsTextEnlarged() ? 1.5 : 1;
  const number = position + 1;
  const frame = `${isWindowShort ? 'h-10' : 'h-14'} flex-row items-center gap-1 rounded-xl`;
  const numberText = (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} maxFontSizeMultiplier={largestScale}>
      {number}.
    </Text>
  );
  // A position that is not a gap shows the same number of dots whatever its word, so it reveals
  // neither the word nor its length. It cannot be pressed, and screen readers skip it.
  if (!check.gaps.includes(position)) {
    return (
      <Box aria-hidden twClassName={`${frame} border border-muted px-2.5`} testID={`${IDs.GRID_ITEM}-${position}`}>
        {numberText}
        <Text color={TextColor.TextMuted} maxFontSizeMultiplier={largestScale}>
          ••••••
        </Text>
      </Box>
    );
  }

  // Undefined for an empty gap, which switches the label and leaves the text blank. Pressing a
  // filled cell removes its word and makes it the target again.
  const word = getPlacedWord(check, position);
  // The highlighted border follows `getTargetGap` rather than `check.selected`, so the first empty
  // gap is marked even before anything was selected. In a short window, `drawnSize` must match the
  // height in `frame`: `h-10` is 40.
  return (
    <Touchable
      accessibilityLabel={
        word
          ? strings('manual_backup_step_2.filled_cell', { number, word })
          : strings('manual_backup_step_2.empty_cell', { number })
      }
      onPress={() => onChange(pressCell(check, position))}
      drawnSize={isWindowShort ? 40 : undefined}
      style={tw(frame, 'border-2 px-2', position === getTargetGap(check) ? 'border-primary-default' : 'border-default')}
      testID={`${IDs.GRID_ITEM_EMPTY}-${position}`}
    >
      {numberText}
      <Text maxFontSizeMultiplier={largestScale} numberOfLines={1} adjustsFontSizeToFit twClassName="shrink">
        {word}
      </Text>
    </Touchable>
  );
}
