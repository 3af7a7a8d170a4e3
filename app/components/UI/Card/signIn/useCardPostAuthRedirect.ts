import { isLinkFlowOrigin, type LinkFlowOrigin } from '@nembra/card-controller';
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';

type Navigation = NavigationProp<ParamListBase>;

/**
 * Returns where the user goes after the sign-in. The screen that opened the card has stored it in the route
 * parameters.
 */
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
