/*
 * Sends frames as JSON to a terminal's web socket, and closes the socket after a pause that is
 * announced in the terminal itself.
 */
import type { WebSocket } from "ws";
import { make } from "#core/container/injectable.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { TerminalChannels, type TerminalMessage } from "#terminal/frames/contracts.ts";

const pause = 15_000;

export const sendFrame = (websocket: WebSocket, frame: TerminalMessage): void => {
  // Frames for a socket that isn't open are dropped, so callers needn't check its state.
  if (websocket.readyState === websocket.OPEN) {
    websocket.send(JSON.stringify(frame));
  }
};

/** Closes a terminal whose shell has failed, but lets the user read first what it says. */
export const closeAfterPauseInjectable = make("close-terminal-after-pause", (di) => {
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);

  return (websocket: WebSocket) => {
    // The number in this text has to agree with pause, which is in milliseconds.
    const data = "Terminal will auto-close in 15 seconds ...";
    sendFrame(websocket, { type: TerminalChannels.STDOUT, data });
    setControlledTimeout(() => websocket.close(1000), pause);
  };
});
