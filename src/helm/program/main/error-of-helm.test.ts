/*
 * Checks which part of helm's output is told as the reason of a failure.
 */
import { expect, it } from "vitest";
import { getErrorOfHelm } from "./error-of-helm.ts";

/**
 * Stands within brackets in the debug output below, and is expected on a line of its own after the
 * error.
 */
const denied = 'services "web" is forbidden: User "anna" cannot delete resource "services"';

// With nothing on standard error, the message is used.
it.each([
  ["", "spawn helm ENOENT"],
  ["WARNING: readable by others\nError: release: not found\n", "release: not found"],
  [
    `client.go:486: 2027-01-02 [debug] Starting delete for "web" Service
uninstall.go:124: 2027-01-02 [debug] uninstall: Failed to delete release: [${denied}]
Error: failed to delete release: web
helm.go:86: 2027-01-02 [debug] failed to delete release: web
helm.sh/helm/v3/pkg/action.(*Uninstall).Run
`,
    `failed to delete release: web\n${denied}`,
  ],
])("finds in %j why helm failed", (stderr, expected) => {
  expect(getErrorOfHelm({ stderr, message: "spawn helm ENOENT" })).toBe(expected);
});
