/*
 * Runs the connecting function against a connection that always rejects and compares the
 * notifications it raises. One case expects a message with the reason, the other, an abort,
 * expects silence.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  connectClusterInjectionToken,
  getReasonOfFailedConnectionInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { connectChosenClusterInjectable } from "./connection.ts";

it.each([
  ["why a cluster can't be reached", new Error("connection-error"), ["refused by 10.0.0.1"]],
  ["nothing of a connection that he has ended himself", createAbortError(), []],
])("tells the user %s", async (_, error, reasons) => {
  const told: unknown[] = [];
  const di = createContainer("window");
  di.register(connectChosenClusterInjectable);
  substitute(di, shownClusterInjectionToken, { name: computed(() => "Prod") } as never);
  // The substitute is the rejected promise itself, not a function, because the code under test
  // injects this token through a factory and awaits what that gives.
  substitute(di, connectClusterInjectionToken, Promise.reject(error));
  substitute(di, getReasonOfFailedConnectionInjectionToken, async () => "refused by 10.0.0.1");
  substitute(di, showErrorNotificationInjectionToken, (message) => {
    told.push(message);

    return () => {};
  });

  await di.inject(connectChosenClusterInjectable)("prod");

  // Comparing whole lists also checks the number of messages: an empty list of reasons passes only
  // if nothing was told.
  expect(told).toEqual(reasons.map((reason) => expect.stringContaining(reason)));
});
