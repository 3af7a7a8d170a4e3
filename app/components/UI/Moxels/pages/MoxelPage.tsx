/*
 * Shows a Moxel's home or settings page, as the route parameters tell. fetchPage asks the Moxel
 * for the page and gets an interface id, which the renderer draws below the Moxel's heading. A
 * failure shows a message instead, with a button that starts another attempt. The interface
 * belongs to this screen, which deletes it when it closes or receives a different one.
 */
import { Button, HeaderStandard, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { HandlerType } from '@nembra/moxel-utils';
import { isObject, ORIGIN_NEMBRA } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { MoxelHeading } from '../names/MoxelHeading';
import { useMoxelName } from '../names/useMoxelName';
import { MoxelPageSelectorsIDs as ids } from '../testIds';
import { MoxelUIRenderer } from '../ui/MoxelUIRenderer';

/**
 * The value chosen here serves as both the handler and the method name of the request.
 */
const HANDLERS = { home: HandlerType.OnHomePage, settings: HandlerType.OnSettingsPage };

/** A page with a Moxel's own content, under the Moxel's name. */
export function MoxelPage() {
  const tw = useTailwind();
  const { top, bottom } = useSafeAreaInsets();
  const { moxelId, page } = useParams<RouteParams[typeof RouteNames.MOXELS.MOXEL_PAGE]>();
  const { goBack } = useNavigation();
  const name = useMoxelName(moxelId);
  const [attempt, setAttempt] = useState(0);
  // The callback does not read attempt. It is a dependency so that raising it runs fetchPage again
  // with the same Moxel and page.
  const { value: interfaceId, error } = useAsyncResult(() => fetchPage(moxelId, page), [moxelId, page, attempt]);
  // Each visit creates a new interface, so delete this one on leaving.
  useEffect(
    () => () => {
      // The cleanup holds the id from its own render, so a new id deletes the earlier interface.
      // Before the first answer there is nothing to delete.
      if (interfaceId) Engine.context.MoxelInterfaceController.deleteInterface(interfaceId);
    },
    [interfaceId],
  );
  const close = useCallback(() => goBack(), [goBack]);

  return (
    <View testID={ids.CONTAINER} style={[tw('flex-1 bg-default'), { paddingTop: top, paddingBottom: bottom }]}>
      <HeaderStandard
        title={strings(page === 'home' ? 'moxels.own_page' : 'moxels.own_settings')}
        onBack={close}
        backButtonProps={{ testID: ids.BACK }}
      />
      <View style={tw('border-b border-muted px-6 pb-4')}>
        <MoxelHeading moxelId={moxelId} />
      </View>
      {error ? (
        <View style={tw('gap-4 px-6 pt-8')}>
          <Text variant={TextVariant.HeadingMd}>{strings('moxels.page_failed', { name })}</Text>
          <Text color={TextColor.TextAlternative}>{strings('moxels.page_failed_note')}</Text>
          <Button variant="secondary" onPress={() => setAttempt(attempt + 1)}>
            {strings('moxels.try_again')}
          </Button>
        </View>
      ) : (
        <View style={tw('flex-1 px-2 pb-4')}>
          <MoxelUIRenderer interfaceId={interfaceId} useFooter onCancel={close} />
        </View>
      )}
    </View>
  );
}

async function fetchPage(moxelId: string, page: keyof typeof HANDLERS): Promise<string> {
  const handler = HANDLERS[page];
  const answer = await Engine.context.MoxelController.handleRequest({
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler,
    request: { method: handler },
  });
  // Without this check, an answer lacking an id would leave the renderer with nothing to draw and
  // no error to show.
  if (!isObject(answer) || typeof answer.id !== 'string') throw new Error('A Moxel answered without a page');
  return answer.id;
}
