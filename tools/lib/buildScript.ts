import { get } from 'node:http';

export type BuildOptions = {
  /** Called with whole percents, each higher than the last. */
  onProgress(percent: number): void;
};

/**
 * Asks the bundler for a script and waits for as long as it takes: `fetch` gives up after five minutes. Gives the
 * bundler's message when the script can't be built.
 */
export function buildScript(url: URL, { onProgress }: BuildOptions): Promise<string | undefined> {
  return new Promise((resolve, reject) => {
    // In this form the bundler tells its progress before the script.
    const request = get(url, { headers: { accept: 'multipart/mixed' } }, (answer) => {
      let highest = 0;
      // The end of what has come: a message may arrive in two pieces, and the script is too long to keep.
      let tail = '';
      let failure: string | undefined;
      answer.setEncoding('utf8');
      answer.on('data', (chunk: string) => {
        tail = (tail + chunk).slice(-20_000);
        if (/X-Http-Status: [45]\d\d/.test(tail)) failure = tail;
        for (const [, text] of tail.matchAll(/"total":\d+,"percent":(\d+)}/g)) {
          if (Number(text) <= highest) continue;
          highest = Number(text);
          onProgress(highest);
        }
      });
      answer.on('end', () => resolve(failure && readMessage(failure)));
      answer.on('error', reject);
    });
    request.on('error', reject);
  });
}

function readMessage(answer: string): string {
  const text = /"message":("(?:[^"\\]|\\.)*")/.exec(answer)?.[1];
  return text ? JSON.parse(text) : answer;
}
