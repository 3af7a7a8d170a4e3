import { KeyValueRow, Switch } from '@nembra/design-system';
import { useDispatch, useSelector } from 'react-redux';
import { setQxPayDebugEnabled } from '~/actions/experimentalSettings';
import { strings } from '~/locales/i18n';
import { selectQxPayDebugEnabled } from '~/selectors/settings';

/** Shows the developer's button on payments. */
export function QxPayDebugToggle() {
  const dispatch = useDispatch();
  const isOn = useSelector(selectQxPayDebugEnabled);
  const label = strings('pay.debug.setting');
  return (
    <KeyValueRow
      keyLabel={label}
      value={
        <Switch
          accessibilityLabel={label}
          isOn={isOn}
          onValueChange={(value) => dispatch(setQxPayDebugEnabled(value))}
          testID="qx-pay-debug-toggle"
        />
      }
    />
  );
}
