/*
 * Draws a label with an optional icon beside it and an optional help button at the end. The label
 * can be an object with its own text and look, a bare text, or a finished element. The field's
 * `color` and `variant` fill the gaps of the first, style the second and leave the third alone.
 */
import { hasOnlyText } from '@nembra/design-system';
import { View } from 'react-native';
import { useTooltipModal } from '../../../hooks/useTooltipModal';
import { ButtonIcon, ButtonIconSizes } from '../../Buttons/ButtonIcon';
import { Icon, IconColor, IconSize } from '../../Icons/Icon';
import { isPreDefinedKeyValueRowLabel } from './isPreDefinedKeyValueRowLabel';
import { Label } from './stubs';
import { type KeyValueRowField, KeyValueRowFieldIconSides, type KeyValueRowLabel } from './types';

type KeyValueFieldProps = KeyValueRowField & Pick<KeyValueRowLabel, 'color' | 'variant'>;

/** One side of the row: a label with an optional icon and a help button. */
export function KeyValueField({ label, icon, tooltip, ...look }: KeyValueFieldProps) {
  // An icon without a side stands on the left. Below, each place is left empty only for the
  // opposite side, so a value other than these two draws the icon in both places.
  const side = icon?.side ?? KeyValueRowFieldIconSides.LEFT;
  const drawn = icon ? (
    <Icon name={icon.name} size={icon.size ?? IconSize.Sm} color={icon.color ?? IconColor.Alternative} />
  ) : null;
  // Bare text gets a `Label`, because React Native cannot render text directly in a `View`.
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8, flexShrink: 1 }}>
      {side === KeyValueRowFieldIconSides.RIGHT ? null : drawn}
      <View style={{ flexDirection: 'row', alignItems: 'center', flexShrink: 1 }}>
        {isPreDefinedKeyValueRowLabel(label) ? (
          <Label variant={label.variant ?? look.variant} color={label.color ?? look.color}>
            {label.text}
          </Label>
        ) : hasOnlyText(label) ? (
          <Label {...look}>{label}</Label>
        ) : (
          label
        )}
      </View>
      {side === KeyValueRowFieldIconSides.LEFT ? null : drawn}
      {tooltip ? <TooltipButton {...tooltip} /> : null}
    </View>
  );
}

/**
 * A component of its own, so that the tooltip hook runs only for fields with a tooltip.
 */
function TooltipButton({ title, content, size, onPress }: NonNullable<KeyValueRowField['tooltip']>) {
  const { openTooltipModal } = useTooltipModal();
  return (
    <ButtonIcon
      iconName="Info"
      iconColor={IconColor.Alternative}
      size={size ?? ButtonIconSizes.Xs}
      accessibilityLabel={title}
      onPress={() => {
        // The caller's handler runs first, and the modal opens whether or not there is one.
        onPress?.();
        openTooltipModal(title, content);
      }}
    />
  );
}
