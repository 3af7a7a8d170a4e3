import '~/platform/crypto';
// Modules run when first used, and this one has to hold the phone's splash screen before the first frame.
import '~/platform/splash-screen';
import '@expo/metro-runtime';
import { loadFirstFaces } from '@nembra/design-system';
import { registerRootComponent } from 'expo';
import { createElement } from 'react';
import { App } from '~/App';
import { startCommandQueue } from '~/core/TestMode';
import { startStore } from '~/store/sagas/startStore';
import { ALL_TABLES } from '~/tables';
import { ClipboardHelper } from '~/util/clipboard';
import { hasTestOverrides } from '~/util/environment';
import { setUpErrorReports } from '~/util/errorReports';
import { showDebugLogs } from '~/util/logger';
import { gatherTables } from '~/util/tables';
import { flushBufferedTraces } from '~/util/trace';

gatherTables(ALL_TABLES);
if (__DEV__) showDebugLogs();
setUpErrorReports().then(({ isConsentGiven }) => (isConsentGiven ? flushBufferedTraces() : undefined));
ClipboardHelper.resumeExpiry();
// The fonts arrive while the code of the first screen runs.
loadFirstFaces();
// Started once, outside of what is drawn: Android may throw the window away and draw it anew while the wallet runs on.
const { store } = startStore();
if (hasTestOverrides) startCommandQueue();
registerRootComponent(() => createElement(App, { store }));
