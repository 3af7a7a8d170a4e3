import { Button, ButtonRow, Dialog, useTailwind } from '@nembra/design-system';
import { useEffect, useSyncExternalStore } from 'react';
import { Keyboard, View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIsCovered } from '~/selectors/navigation';
import { type AlertContent, alerts } from '~/util/alert';

/** Shows the alerts of `showAlert`, but never above the lock screen. Mount it once, above the screens. */
export function AlertHost() {
  const alert = useSyncExternalStore(alerts.subscribe, alerts.getShown);
  const isCovered = useSelector(selectIsCovered);
  useEffect(() => alerts.clear, []);
  return alert && !isCovered ? <AlertDialog alert={alert} /> : null;
}

function AlertDialog({ alert }: { alert: AlertContent }) {
  const tw = useTailwind();
  const { title, message, buttons = [{ text: strings('controls.ok') }], cancelable = true } = alert;
  const cancelButton = buttons.find(({ style }) => style === 'cancel');
  useEffect(() => Keyboard.dismiss(), []);

  const answers = buttons.map((button) => (
    <Button
      key={button.text}
      variant={button.style === 'cancel' ? 'secondary' : 'primary'}
      isDanger={button.style === 'destructive'}
      isFullWidth
      onPress={() => alerts.answer(alert, button)}
    >
      {button.text}
    </Button>
  ));

  return (
    <Dialog
      title={title}
      description={message || undefined}
      onDismiss={cancelable ? () => alerts.answer(alert, cancelButton) : undefined}
    >
      {answers.length > 2 ? <View style={tw('gap-3')}>{answers}</View> : <ButtonRow>{answers}</ButtonRow>}
    </Dialog>
  );
}
