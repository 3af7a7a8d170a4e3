/** Writes nothing by default. A build can replace it to log the services' messages. */
export class Logger {
  enabled: boolean;

  constructor(enabled = false) {
    this.enabled = enabled;
  }

  log(_message: string): void {}

  setVerbose(enabled: boolean): void {
    this.enabled = enabled;
  }
}
