import { NavigationContext } from '@react-navigation/native';
import { useContext, useMemo, useRef } from 'react';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { strings } from '~/locales/i18n';
import { openInMain } from '~/util/navigation/openInMain';
import { ActivityDetails } from '../details/ActivityDetails';
import { CloseDetailsSheet } from '../details/ActivityDetailsTemplateFrame';
import { TransactionDetailsModalSelectorsIDs } from '../testIds';

/** The details of an item in the older layout: a sheet over the list. */
export function TransactionDetailsSheet() {
  const sheet = useRef<BottomSheetRef>(null);
  const navigation = useNavigationOverMain();
  const close = useMemo(() => () => sheet.current?.onCloseBottomSheet(), []);
  return (
    <BottomSheet
      ref={sheet}
      accessibilityLabel={strings('activity_details.title')}
      testID={TransactionDetailsModalSelectorsIDs.BODY}
    >
      <NavigationContext.Provider value={navigation}>
        <CloseDetailsSheet.Provider value={close}>
          <ActivityDetails />
        </CloseDetailsSheet.Provider>
      </NavigationContext.Provider>
    </BottomSheet>
  );
}

/** The details open screens above the tabs, which a sheet can only reach by their full path. */
function useNavigationOverMain() {
  const navigation = useContext(NavigationContext)!;
  return useMemo(() => {
    const navigate = (...target: Parameters<typeof navigation.navigate>) => {
      const [screen, params] = target as unknown as [Parameters<typeof openInMain>[1]['screen'], object?];
      const isInReach = navigation.getParent()?.getState().routeNames.includes(screen) ?? true;
      if (isInReach) navigation.navigate(...target);
      else openInMain(navigation, { screen, params });
    };
    return { ...navigation, navigate } as typeof navigation;
  }, [navigation]);
}
