/*
 * Turns a Moxel's granted permissions into a titled list of rows. `describePermissions` supplies
 * the title, icon and gravity of each row, and the grant date is looked up again in the original
 * record by permission name. The section title is drawn even when there are no rows.
 */
import { Icon, IconColor, SectionHeader, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import {
  describePermissions,
  type HeldPermission,
  type PermissionDescription,
} from '../permissions/describePermission';
import { MoxelsSettingsSelectorsIDs as ids } from '../testIds';
import { formatDay } from './formatDay';

/** The Moxel's permissions, with the date on which each was granted. */
export function MoxelPermissions({
  permissions,
}: {
  /**
   * Keyed by permission name. The lookup of `date` below relies on each described name being a key
   * of this record; a name that is not would throw during rendering.
   */
  permissions: Readonly<Record<string, HeldPermission & { date: number }>>;
}) {
  const tw = useTailwind();
  return (
    <View testID={ids.PERMISSIONS} style={tw('gap-2')}>
      <SectionHeader title={strings('moxels.permissions')} />
      {describePermissions(permissions).map(({ name, ...description }) => (
        <MoxelPermissionCell key={name} {...description} date={permissions[name]!.date} />
      ))}
    </View>
  );
}

/**
 * A grave permission differs only in its colours: warning tones for the icon and the circle behind
 * it.
 */
export function MoxelPermissionCell({
  title,
  iconName,
  isGrave,
  date,
}: Omit<PermissionDescription, 'description'> & { date: number }) {
  const tw = useTailwind();
  return (
    <View testID={ids.PERMISSION_CELL} style={tw('min-h-14 flex-row items-center gap-4')}>
      <View
        style={[
          tw('items-center justify-center rounded-full', isGrave ? 'bg-warning-muted' : 'bg-muted'),
          { width: 32, height: 32 },
        ]}
      >
        <Icon name={iconName} size="sm" color={isGrave ? IconColor.WarningDefault : IconColor.IconAlternative} />
      </View>
      <View style={tw('flex-1')}>
        <Text testID={ids.PERMISSION_TITLE}>{title}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.PERMISSION_DATE}>
          {strings('moxels.since', { date: formatDay(date) })}
        </Text>
      </View>
    </View>
  );
}
