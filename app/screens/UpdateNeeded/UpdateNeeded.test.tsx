import { expect, it, onTestFinished, vi } from 'vitest';
import { QX_PLAY_STORE_LINK } from '~/constants/urls';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import { Main } from '~/screens/Main';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { analytics } from '~/util/analytics';
import { UPDATE_SCREENS } from './routes';
import { UpdateNeededSelectorsIDs as ids } from './testIds';
import { useMinimumVersions } from './useMinimumVersions';

const Home = () => <Main>{null}</Main>;

/** Without a feature flag, the service accepts builds from 1243 on. */
async function start({ vornUrl, buildNumber }: { vornUrl: string; buildNumber: string }) {
  const before = { vornUrl: buildSettings.vornUrl, buildNumber: appInfo.buildNumber };
  onTestFinished(() => {
    Object.assign(buildSettings, { vornUrl: before.vornUrl });
    appInfo.buildNumber = before.buildNumber;
  });
  Object.assign(buildSettings, { vornUrl });
  appInfo.buildNumber = buildNumber;
  const tables = { main: () => ({ watchers: { minimumVersions: () => useMinimumVersions } }) };
  await renderFeature({ home: Home, rootScreens: UPDATE_SCREENS, tables });
}

it('requires an update for a build that is too old, and opens the store', async () => {
  await start({ vornUrl: '', buildNumber: '1242' });
  await expectRoute('UpdateNeeded');
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const track = vi.spyOn(analytics, 'trackEvent');
  await press(ids.UPDATE_BUTTON);
  expect(open.mock.calls[0]?.[0]).toBe(QX_PLAY_STORE_LINK);
  expect(track.mock.calls[0]?.[0].properties).toMatchObject({ currentBuildNumber: '1242', link: QX_PLAY_STORE_LINK });
  vi.restoreAllMocks();
});

it.each([
  { vornUrl: '', buildNumber: '1243' },
  { vornUrl: '', buildNumber: '' },
  { vornUrl: 'http://vorn.example', buildNumber: '1' },
])('requires no update with $vornUrl and build "$buildNumber"', async (build) => {
  await start(build);
  await new Promise((resolve) => setTimeout(resolve, 1500));
  expect(getRouteName()).not.toBe('UpdateNeeded');
});
