import { Text, TextButton } from '@nembra/design-system';
import { useConfirmationContext } from '../ConfirmationContext';
import { ConfirmationSheet } from '../sheets/ConfirmationSheet';
import { InfoRow, InfoRowVariant } from './InfoRow';

/** A value in a short form; a tap shows it in full. */
export function TooltipText({ label, text, tooltip }: { label: string; text: string; tooltip: string }) {
  const { showSheet } = useConfirmationContext();
  const showAll = () =>
    showSheet(
      <ConfirmationSheet title={label}>
        <Text selectable>{tooltip}</Text>
      </ConfirmationSheet>,
    );
  return (
    <InfoRow label={label} rowVariant={InfoRowVariant.Small}>
      {text === tooltip ? text : <TextButton onPress={showAll}>{text}</TextButton>}
    </InfoRow>
  );
}
