/*
 * Lists permissions as rows with an icon, a title and a note, in a frame that scrolls. Texts and
 * order come from describePermissions, and grave rows get warning colours.
 */
import { FontWeight, Icon, IconColor, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { describeConnections, describePermissions, type HeldPermission } from './describePermission';

/**
 * A maximum, so a short list takes less room.
 */
const HEIGHT = 300;

/** A scrolling list of the permissions that a Moxel requests. */
export function PermissionList({
  permissions,
  connections,
}: {
  permissions: Readonly<Record<string, HeldPermission>>;
  /** Sites that may call the Moxel. */
  connections: readonly string[];
}) {
  const tw = useTailwind();
  const described = describePermissions(permissions);
  // The sites are added after the sorting, so their row stays last, below any grave ones.
  // describePermissions returns a new array, so the push does not touch the caller's data.
  if (connections.length > 0) described.push({ name: 'connections', ...describeConnections(connections) });
  return (
    <View style={[tw('overflow-hidden rounded-xl border border-muted'), { maxHeight: HEIGHT }]}>
      <ScrollView nestedScrollEnabled persistentScrollbar>
        {described.map(({ name, title, description, iconName, isGrave }) => (
          <View key={name} style={tw('flex-row gap-4 px-4 py-4', isGrave && 'bg-warning-muted')}>
            <Icon name={iconName} color={isGrave ? IconColor.WarningDefault : IconColor.IconAlternative} />
            <View style={tw('flex-1 gap-1')}>
              <Text fontWeight={FontWeight.Medium}>{title}</Text>
              <Text variant={TextVariant.BodySm} color={isGrave ? TextColor.TextDefault : TextColor.TextAlternative}>
                {description}
              </Text>
            </View>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}
