/*
 * Writes proxy settings with the real gsettings program and checks what is read back from them.
 * Each test has an empty home folder of its own, so that no setting carries over from one case to
 * the next.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { hasProgram } from "./desktop-session.fixture.ts";
import { runProgram } from "./run-program.ts";
import { readSystemProxy } from "./system-proxy.ts";

let environment: NodeJS.ProcessEnv & { readonly HOME: string };

beforeEach(() => {
  const home = mkdtempSync(join(tmpdir(), "system-proxy-"));
  // The keyfile backend stores settings in a file below HOME, which keeps the tests away from the
  // proxy of whoever runs them.
  environment = { PATH: process.env.PATH, HOME: home, GSETTINGS_BACKEND: "keyfile" };
});

afterEach(() => {
  rmSync(environment.HOME, { recursive: true });
});

const root = "org.gnome.system.proxy";

// The apostrophes matter: GNOME prints such a text in double quotes instead of single ones, and
// both must be understood. The SOCKS host has no port set, so it counts as no server.
it.skipIf(!hasProgram("gsettings")).each([
  [[], { kind: "direct" }],
  [
    [
      [root, "mode", "auto"],
      [root, "autoconfig-url", "http://it's/proxy.pac"],
    ],
    { kind: "automatic", address: "http://it's/proxy.pac" },
  ],
  [
    [
      [root, "mode", "manual"],
      [root, "ignore-hosts", "['localhost', '*.corp', '::1']"],
      [`${root}.https`, "host", "proxy.corp"],
      [`${root}.https`, "port", "3128"],
      [`${root}.http`, "use-authentication", "true"],
      [`${root}.http`, "authentication-user", "me"],
      [`${root}.http`, "authentication-password", "it's"],
      [`${root}.socks`, "host", "without.port"],
    ],
    {
      kind: "manual",
      https: { host: "proxy.corp", port: 3128 },
      login: { username: "me", password: "it's" },
      ignoredHosts: ["localhost", "*.corp", "::1"],
    },
  ],
  [
    [
      [root, "mode", "manual"],
      [root, "ignore-hosts", "[]"],
    ],
    { kind: "manual", ignoredHosts: [] },
  ],
])("reads what the desktop was told: %j", async (settings, proxy) => {
  for (const setting of settings) {
    await runProgram("gsettings", ["set", ...setting], { environment });
  }

  // Servers and logins that are undefined may be left out of the expected objects, as toEqual
  // ignores such properties.
  expect(await readSystemProxy(environment)).toEqual(proxy);
});

it("knows no proxy where the desktop has no such setting", async () => {
  expect(await readSystemProxy({ PATH: "" })).toBeUndefined();
});
