/*
 * Writes the recorded measurements as indented JSON and hands them to the platform's share
 * function as a file.
 */
import { strings } from '~/locales/i18n';
import { appInfo } from '~/platform/app-info';
import { share } from '~/platform/share';
import { performanceMetrics } from '~/util/trace';

/** Lets the user share the recorded performance measurements. */
export async function exportPerformanceMetrics(now = new Date()): Promise<void> {
  const { version, buildNumber } = appInfo;
  // Colons and dots in the time become hyphens, as some file systems allow no colons in names:
  // T09:30:05.120Z turns into T09-30-05-120Z.
  await share.file({
    name: `performance-metrics-${now.toISOString().replace(/[:.]/g, '-')}.json`,
    mimeType: 'application/json',
    content: JSON.stringify(performanceMetrics.list(), null, 2),
    title: `${strings('about.app_name')} Performance Metrics - v${version} (${buildNumber})`,
  });
}
