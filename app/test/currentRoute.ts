import { expect } from 'vitest';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import type { RouteName } from '~/navigation/routes';

export const getRouteName = () => NavigationHolder.navigation?.getCurrentRoute()?.name;

export function expectRoute(name: RouteName): Promise<void> {
  return expect.poll(getRouteName).toBe(name);
}
