import { IconAlert, type IconAlertSeverity } from '../Form/IconAlert';
import { IconSize } from '../Icon/types';
import { TitleStandard, type TitleStandardProps } from './TitleStandard';

/** The title of a screen that warns or confirms, below the icon of its severity. */
export function TitleAlert({ severity, ...props }: TitleStandardProps & { severity: IconAlertSeverity }) {
  return <TitleStandard topAccessory={<IconAlert severity={severity} size={IconSize.Xl} />} gap={3} {...props} />;
}
