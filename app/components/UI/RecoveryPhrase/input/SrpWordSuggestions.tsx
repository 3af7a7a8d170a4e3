import { FontWeight, Text, Touchable, useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';

export function SrpWordSuggestions({ words, onPick }: { words: string[]; onPick: (word: string) => void }) {
  const tw = useTailwind();
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="always"
      showsHorizontalScrollIndicator={false}
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-3')}
    >
      {words.map((word) => (
        <Touchable
          key={word}
          onPress={() => onPick(word)}
          style={tw('min-h-11 min-w-15 items-center justify-center rounded-lg bg-section px-4')}
          pressedStyle={tw('opacity-70')}
        >
          <Text fontWeight={FontWeight.Medium}>{word}</Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}
