/*
 * Turns a loading flag and an error text into a sheet over the settings page. The component draws
 * nothing in place: an effect opens the sheet through the page's overlay function, and the
 * effect's cleanup closes it when an input changes or the component unmounts. It must therefore
 * stand inside a SettingsPage.
 */
import { Button, Spinner, Text, TextColor, useControlWords, useTailwind } from '@nembra/design-system';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useShowOverlay } from '../controls/SettingsPage';
import { LoaderModal } from './LoaderModal';

/** Work that ends within this time shows no message. */
const PATIENCE_MS = 400;

export type SwitchLoadingModalProps = { loading: boolean; loadingText: string; error?: string };

/** Says that a setting is still being changed, or why it failed. Once closed, it stays hidden until either changes. */
export function SwitchLoadingModal({ loading, loadingText, error }: SwitchLoadingModalProps) {
  const show = useShowOverlay();

  useEffect(() => {
    if (!loading && !error) return;
    // Stays undefined until the overlay callback has run, so a cleanup before that has only the
    // timer to clear.
    let close: (() => void) | undefined;
    const open = () =>
      show((hide) => {
        close = hide;
        return (
          <LoaderModal isVisible onCancel={hide}>
            <LoaderContent loadingText={loadingText} error={error} onDismiss={hide} />
          </LoaderModal>
        );
      });
    // An error opens without the wait. Work of 300 ms shows nothing, as the cleanup clears the 400
    // ms timer first; work of 900 ms shows the spinner from about 400 ms until it ends, unless the
    // user closes it sooner.
    const timer = setTimeout(open, error ? 0 : PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      close?.();
    };
  }, [loading, loadingText, error, show]);

  return null;
}

function LoaderContent({
  loadingText,
  error,
  onDismiss,
}: Pick<SwitchLoadingModalProps, 'loadingText' | 'error'> & { onDismiss: () => void }) {
  const tw = useTailwind();
  const words = useControlWords();
  return (
    <View style={tw('gap-6 px-6 py-4')} accessibilityLiveRegion="polite">
      {error ? null : <Spinner accessibilityLabel={loadingText} />}
      <Text color={error ? TextColor.ErrorDefault : TextColor.TextDefault} twClassName="text-center">
        {error ?? loadingText}
      </Text>
      {error ? (
        <Button isFullWidth onPress={onDismiss}>
          {words.close}
        </Button>
      ) : null}
    </View>
  );
}
