import {
  FontWeight,
  Icon,
  IconSize,
  Text,
  TextVariant,
  Touchable,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';

/** Shows the current choice and opens the options, in the form's narrow column. */
export function ProSelect({
  label,
  onPress,
  accessibilityLabel = label,
  testID,
}: {
  label: string;
  /** Without it the field is disabled. */
  onPress?: () => void;
  accessibilityLabel?: string;
  testID?: string;
}) {
  const tw = useTailwind();
  const numberOfLines = useOneLine();
  return (
    <Touchable
      onPress={onPress}
      isDisabled={!onPress}
      accessibilityLabel={accessibilityLabel}
      style={tw(
        'min-h-12 shrink grow flex-row items-center gap-1 rounded-xl bg-section px-3',
        !onPress && 'opacity-50',
      )}
      pressedStyle={tw('bg-muted-pressed')}
      testID={testID}
    >
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        numberOfLines={numberOfLines}
        style={{ flexGrow: 1, flexShrink: 1 }}
      >
        {label}
      </Text>
      <Icon name="ArrowDown" size={IconSize.Sm} color="icon-alternative" testID={testID && `${testID}-arrow`} />
    </Touchable>
  );
}
