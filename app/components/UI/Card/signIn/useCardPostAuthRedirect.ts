import { isLinkFlowOrigin, type LinkFlowOrigin } from '@nembra/card-controller';
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';

type Navigation = NavigationProp<ParamListBase>;

/** Where the user is led back to after the sign-in: whoever opened the card has told its navigators. */
export function useCardPostAuthRedirect(): LinkFlowOrigin | undefined {
  const navigation = useNavigation<Navigation>();
  return useMemo(() => findOrigin(navigation), [navigation]);
}

function findOrigin(navigation: Navigation): LinkFlowOrigin | undefined {
  for (let parent = navigation.getParent<Navigation>(); parent; parent = parent.getParent<Navigation>()) {
    for (const { params } of parent.getState().routes) {
      const given = params as { postAuthRedirect?: unknown; params?: { postAuthRedirect?: unknown } } | undefined;
      const found = [given?.postAuthRedirect, given?.params?.postAuthRedirect].find(isLinkFlowOrigin);
      if (found) return found;
    }
  }
  return undefined;
}
