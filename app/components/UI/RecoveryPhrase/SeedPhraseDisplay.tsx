import {
  Box,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useIsWindowShort,
} from '@nembra/design-system';
import { ScreenshotDeterrent } from './ScreenshotDeterrent';

export type SeedPhraseDisplayProps = {
  words: readonly string[];
  /** Prefix of each word's test id, followed by a hyphen and the position. */
  wordTestID?: string;
};

/** A recovery phrase to copy onto paper, numbered down the first column and then the second. */
export function SeedPhraseDisplay({ words, wordTestID = 'seed-phrase-word' }: SeedPhraseDisplayProps) {
  const numbered = words.map((word, position) => ({ word, position }));
  const half = Math.ceil(words.length / 2);
  const isStacked = useIsTextEnlarged();
  const height = useIsWindowShort() ? 'min-h-10' : 'min-h-14';
  return (
    <Box twClassName={isStacked ? '' : 'flex-row gap-6'}>
      <ScreenshotDeterrent />
      {[numbered.slice(0, half), numbered.slice(half)].map((column) => (
        <Box key={column[0]?.position} twClassName={isStacked ? '' : 'flex-1'}>
          {column.map(({ word, position }, row) => (
            <Box
              key={position}
              accessible
              twClassName={`${height} flex-row items-center ${row > 0 ? 'border-t border-muted' : ''}`}
            >
              <Text
                variant={TextVariant.BodySm}
                color={TextColor.TextAlternative}
                twClassName={isStacked ? 'min-w-14' : 'min-w-8'}
              >
                {position + 1}
              </Text>
              <Text
                variant={TextVariant.HeadingMd}
                fontWeight={FontWeight.Medium}
                twClassName="shrink"
                selectable={false}
                testID={`${wordTestID}-${position}`}
              >
                {word}
              </Text>
            </Box>
          ))}
        </Box>
      ))}
    </Box>
  );
}
