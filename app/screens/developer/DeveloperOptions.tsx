import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { DestinationRow } from '~/components/UI/DestinationRow';
import { RouteNames } from '~/navigation/routes';
import { openTable } from '~/util/tables';
import { FeatureFlagOverrideSelectorsIDs } from './testIds';

const options = openTable('developer', 'options', { gallery: () => GalleryRow, flags: () => FlagsRow });

export function DeveloperOptions() {
  return options.lines().map(([name, Option]) => (
    <ComponentErrorBoundary key={name} componentLabel={`Developer option ${name}`}>
      <Option />
    </ComponentErrorBoundary>
  ));
}

function GalleryRow() {
  return (
    <DestinationRow
      label="developer.gallery_title"
      description="developer.gallery_description"
      iconName="Code"
      target={[RouteNames.SETTINGS.COMPONENT_GALLERY]}
      testID="component-gallery-settings"
    />
  );
}

function FlagsRow() {
  return (
    <DestinationRow
      label="developer.flags_title"
      description="developer.flags_description"
      iconName="Flag"
      target={[RouteNames.SETTINGS.FEATURE_FLAG_OVERRIDE]}
      testID={FeatureFlagOverrideSelectorsIDs.ROW}
    />
  );
}
