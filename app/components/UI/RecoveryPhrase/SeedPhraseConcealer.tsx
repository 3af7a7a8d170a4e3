import {
  FontWeight,
  Icon,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsWindowShort,
  useTailwind,
} from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Covers the place of a recovery phrase until the user chooses to show it. */
export function SeedPhraseConcealer({ onReveal, testID }: { onReveal: () => void; testID?: string }) {
  const tw = useTailwind();
  const height = useIsWindowShort() ? 'min-h-60' : 'min-h-84';
  return (
    <Touchable
      testID={testID}
      onPress={onReveal}
      style={tw(height, 'items-center justify-center gap-1 rounded-2xl bg-section p-6')}
      pressedStyle={tw('bg-muted-pressed')}
    >
      <Icon name="Eye" size={IconSize.Xl} twClassName="mb-2" />
      <Text fontWeight={FontWeight.Medium} twClassName="text-center">
        {strings('recovery_phrase.tap_to_reveal')}
      </Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
        {strings('recovery_phrase.nobody_watching')}
      </Text>
    </Touchable>
  );
}
