import '~/platform/crypto';
import '@expo/metro-runtime';
import { registerRootComponent } from 'expo';
import { App } from '~/App';
import { setUpErrorReports } from '~/util/errorReports';

setUpErrorReports();
registerRootComponent(App);
