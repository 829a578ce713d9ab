/*
 * Holds two observable facts about a connection, whether it is wanted and whether it stands, and
 * retries on a timer while it is wanted but down. A subclass supplies connect() and reports
 * changes through set(). scheduleReconnect() arms the timer, the timer runs reconnect(), and a
 * connect() that throws arms the next one.
 */
import { delay } from "es-toolkit";
import { observable, runInAction } from "mobx";
import type { Logger } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

export type ReconnectingClientDependencies = {
  readonly logger: Pick<Logger, "info" | "error">;
  readonly setControlledTimeout: SetTimer;
  readonly reconnectDelayMs: number;
};

/** A client of a tunnel server that connects again for as long as it is wanted. */
export abstract class ReconnectingClient {
  readonly #name: string;
  readonly #dependencies: ReconnectingClientDependencies;
  readonly #connected = observable.box(false);
  readonly #open = observable.box(false);
  #cancelReconnect: Disposer | undefined;
  protected token: string;

  constructor(name: string, token: string, dependencies: ReconnectingClientDependencies) {
    this.#name = name;
    this.token = token;
    this.#dependencies = dependencies;
  }

  get connected(): boolean {
    return this.#connected.get();
  }

  /** Whether the connection is wanted. */
  get open(): boolean {
    return this.#open.get();
  }

  updateToken(token: string): void {
    this.token = token;
  }

  /** Waits until it is connected, for so many milliseconds at most. Gives whether it is. */
  async waitForConnected(milliseconds = 1_000): Promise<boolean> {
    // Looks up to ten times at equal distances: the default of 1,000 ms means a look every 100 ms.
    for (let attempt = 0; attempt < 10 && !this.connected; attempt += 1) {
      await delay(milliseconds / 10);
    }

    return this.connected;
  }

  protected abstract connect(): Promise<void>;

  /**
   * What is left out keeps its value, and both change in one action, so observers see no state in
   * between.
   */
  protected set({ open = this.open, connected = this.connected }): void {
    runInAction(() => {
      this.#open.set(open);
      this.#connected.set(connected);
    });
  }

  protected cancelReconnect(): void {
    this.#cancelReconnect?.();
  }

  protected scheduleReconnect(): void {
    // Several reports of one loss, such as an error and then a close, thus leave a single retry
    // pending.
    this.cancelReconnect();

    if (this.open && !this.connected) {
      this.#cancelReconnect = this.#dependencies.setControlledTimeout(
        () => void this.reconnect(),
        this.#dependencies.reconnectDelayMs,
      );
    }
  }

  /**
   * A failure of connect() ends here, which is why callers may drop the promise.
   */
  protected async reconnect(): Promise<void> {
    try {
      await this.connect();
    } catch (error) {
      this.#dependencies.logger.error(`${this.#name} reconnect failed, retrying ...`, error);
      this.scheduleReconnect();
    }
  }
}
