/*
 * Draws a small info icon that opens a tooltip with the given title and content; the title also
 * serves as the accessibility label, since the icon has no text of its own.
 */
import { ButtonIcon, ButtonIconSize, IconColor } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { useTooltipModal } from '~/component-library/hooks';

/** Opens an explanation of the label beside it. */
export function InfoButton({ title, children }: { title: string; children: ReactNode }) {
  const { openTooltipModal } = useTooltipModal();
  return (
    <ButtonIcon
      iconName="Info"
      size={ButtonIconSize.Sm}
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={title}
      onPress={() => openTooltipModal(title, children)}
    />
  );
}
