/*
 * Drives one Moxel through its life in a browser: install it through the approval sheets, open its
 * settings and home pages from the settings list, then remove it. Each step builds on the one
 * before, so the order is fixed. The removal is checked in the controller's state and in the
 * permissions.
 */
import { ApprovalType } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openPayingWallet } from '~/test/openPayingWallet';
import { createStack } from '~/util/navigation/createStack';
import { InstallMoxelApproval } from '.';
import { MOXELS_SCREENS } from './routes';
import { MoxelsSettingsSelectorsIDs as IDs, MoxelInstallSelectorsIDs as Install } from './testIds';

const SAMPLER = 'npm:@nembra/example-moxel';
const press = (testId: string) => page.getByTestId(testId).click();

it('installs a Moxel, shows its pages, keeps its settings, and removes it', async () => {
  const Settings = createStack(MOXELS_SCREENS);
  await openPayingWallet({
    screens: { [RouteNames.SETTINGS_VIEW]: { getComponent: () => Settings } },
    tables: {
      confirm: () => ({
        sheets: {
          // One component serves both the request to install and the result that the OK press
          // closes.
          [ApprovalType.MoxelInstall]: () => InstallMoxelApproval,
          [ApprovalType.MoxelInstallResult]: () => InstallMoxelApproval,
        },
      }),
    },
  });
  const { MoxelController, PermissionController } = Engine.context;
  // Awaiting here would block the test, because the installation waits for the presses below.
  const installed = MoxelController.installMoxels('https://app.harbor.example', { [SAMPLER]: { version: '^1.0.0' } });
  await press(Install.CONNECT);
  await press(Install.APPROVE);
  await installed;
  await press(Install.OK);

  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, { screen: RouteNames.MOXELS.MOXELS_SETTINGS_LIST });
  await page.getByTestId(IDs.ELEMENT).getByText('Sampler').click();
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('textbox', { name: 'Your name' }).fill('Ada');
  await page.getByRole('button', { name: 'Greet me' }).click();
  await expect.element(page.getByText('Hello, Ada')).toBeVisible();
  await page.getByTestId('default-moxel-footer-button').click();
  await page.getByRole('button', { name: 'Home page' }).click();
  // The greeting first appeared on the settings page. Finding it on the home page shows that the
  // name outlived the page where it was typed.
  await expect.element(page.getByText('Hello, Ada')).toBeVisible();
  await page.getByTestId('moxel-page-back-button').click();

  await press(IDs.REMOVE);
  // An exact match keeps out buttons whose name merely contains the word.
  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  // Removal goes on after the press, so the state is polled.
  await expect.poll(() => Object.keys(MoxelController.state.moxels)).not.toContain(SAMPLER);
  expect(PermissionController.getPermissions(SAMPLER)).toBeUndefined();
});
