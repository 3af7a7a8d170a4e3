import { Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { isOfKind } from '@nembra/moxel-content';
import { Container } from '@nembra/moxel-sdk';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { strings } from '~/locales/i18n';
import { selectMoxelInterface } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { fitContent } from './fitContent';
import { MoxelInterfaceProvider } from './MoxelInterfaceProvider';
import { mapToTemplate } from './mapToTemplate';
import { TemplateRenderer } from './TemplateRenderer';

export type MoxelUIRendererProps = {
  /** Undefined until the Moxel has created its interface. */
  interfaceId: string | undefined;
  /** Shows the Moxel's footer buttons. */
  useFooter?: boolean;
  /** Closes the screen. Without footer buttons of the Moxel, a Close button calls it. */
  onCancel?: () => void;
};

/** Renders a Moxel's interface with the app's own components. The parent must show which Moxel it belongs to. */
export function MoxelUIRenderer(props: MoxelUIRendererProps) {
  // This boundary encloses everything that reads the Moxel's content: an error further out would close the user's
  // request.
  return (
    <ComponentErrorBoundary componentLabel="MoxelUIRenderer">
      <MoxelInterfaceView {...props} />
    </ComponentErrorBoundary>
  );
}

function MoxelInterfaceView({ interfaceId, useFooter = false, onCancel }: MoxelUIRendererProps) {
  const tw = useTailwind();
  const content = useSelector((state: RootState) => selectMoxelInterface(state, interfaceId)?.content);
  const drawn = useMemo(() => {
    if (!content) return undefined;
    const { element, isCut } = fitContent(content);
    const root = isOfKind(element, 'Container') ? element : Container({ children: element });
    return { template: mapToTemplate({ element: root, useFooter, onCancel, t: strings }), isCut };
  }, [content, useFooter, onCancel]);

  if (!interfaceId || !drawn) {
    return (
      <View style={tw('gap-3 p-4')} aria-label={strings('controls.loading')}>
        <Skeleton width={200} height={22} />
        <Skeleton width={140} height={22} />
      </View>
    );
  }
  return (
    <MoxelInterfaceProvider key={interfaceId} interfaceId={interfaceId}>
      <View style={tw('shrink grow overflow-hidden')}>
        <TemplateRenderer template={drawn.template} />
      </View>
      {drawn.isCut ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="px-4 pb-4">
          {strings('moxels.cut')}
        </Text>
      ) : null}
    </MoxelInterfaceProvider>
  );
}
