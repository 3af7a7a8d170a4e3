import { appInfo } from '~/platform/app-info';

/** The script that runs, and where it came from. */
export type RunningUpdate = {
  id: string;
  isEmbedded: boolean;
  runtimeVersion: string;
  /** Of a script that was delivered after the installation. */
  manifest?: {
    metadata?: { updateGroup?: unknown };
    extra?: { expoClient?: { owner?: string; slug?: string } };
  };
};

/** The app takes no scripts from outside: it always runs the one that it was installed with. */
export function getRunningUpdate(): RunningUpdate {
  return { id: 'embedded', isEmbedded: true, runtimeVersion: appInfo.version };
}
