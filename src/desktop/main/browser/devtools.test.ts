/*
 * Checks that a command still waiting and one sent after the pipe has closed both reject with an
 * error that `isConnectionEnded` accepts.
 */
import { PassThrough } from "node:stream";
import { expect, it } from "vitest";
import { isConnectionEnded } from "../../connection/peer.ts";
import { createDevTools } from "./devtools.ts";

it("tells alike of a command that the browser's end cuts short, and of one that comes later", async () => {
  const fromBrowser = new PassThrough();
  const devTools = createDevTools(new PassThrough(), fromBrowser);
  const send = () => devTools.send("Browser.getVersion").catch(isConnectionEnded);

  const cutShort = send();
  // Destroying the stream emits "close", which rejects what still waits.
  fromBrowser.destroy();

  expect(await cutShort).toBe(true);
  expect(await send()).toBe(true);
});
