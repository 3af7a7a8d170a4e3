/*
 * Shows a text in a box that copies it when pressed. The toast waits for the clipboard call, so a
 * copy that throws is not announced as done.
 */
import { Text, Touchable, toast, useTailwind } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export function ClipboardText({ text, testID }: { text: string; testID: string }) {
  const tw = useTailwind();
  const copy = async () => {
    await ClipboardHelper.setString(text);
    toast({ title: strings('controls.copied') });
  };
  return (
    <Touchable testID={testID} accessibilityRole="button" onPress={copy} style={tw('rounded-2xl bg-section px-4 py-3')}>
      <Text>{text}</Text>
    </Touchable>
  );
}
