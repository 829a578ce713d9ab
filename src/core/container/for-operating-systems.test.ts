/*
 * Checks that a container takes in the variants for its own platform alone, and that a shell finds
 * its command among them. `open` varies by operating system, `list` by operating system and shell.
 * The last tests cover the ids and tags of the variants and the choice for a shell that has none
 * of its own.
 */
import { expect, it } from "vitest";
import type { ShellFamily } from "#core/utilities/shells/shells.ts";
import { createContainer } from "./container.ts";
import {
  blockInjectablesOfOtherOperatingSystems,
  getInjectableForOperatingSystems,
} from "./for-operating-systems.ts";
import {
  type ForShell,
  getInjectableForOperatingSystemsAndShells,
  resolveForShell,
} from "./for-shells.ts";
import { getInjectionToken2 } from "./injection-token.ts";

const openInjectionToken = getInjectionToken2<() => string>({ id: "open", cardinality: "one" })();

const open = getInjectableForOperatingSystems({
  id: "open",
  injectionToken: openInjectionToken,
  tags: ["some-tag"],
  instantiate: {
    macos: () => () => "open",
    windows: () => () => "start",
    linux: () => () => "xdg-open",
    unitTesting: () => () => "nothing",
  },
});

const listInjectionToken = getInjectionToken2<() => ForShell<string>>({
  id: "list",
  cardinality: "zero-or-many",
})();

/**
 * Fish gets a text of its own, so that a fallback to posix could not pass for the right choice.
 */
const everywhere = (command: string) => ({
  posix: () => command,
  fish: () => `${command} in fish`,
  cmd: () => command,
  powershell: () => command,
});

const list = getInjectableForOperatingSystemsAndShells({
  id: "list",
  injectionToken: listInjectionToken,
  instantiate: {
    macos: everywhere("ls -G"),
    windows: everywhere("dir"),
    linux: everywhere("ls --color"),
  },
});

// `list` has nothing for unit testing, and the last row expects the macos variant there.
it.each([
  ["darwin", "open", "ls -G in fish"],
  ["win32", "start", "dir in fish"],
  ["linux", "xdg-open", "ls --color in fish"],
  ["unit-testing", "nothing", "ls -G in fish"],
] as const)("has on %s only what is for it", (platform, opened, listed) => {
  const di = createContainer("test");
  // Blocks first, since all variants are then registered together and `openInjectionToken` allows
  // just one.
  blockInjectablesOfOtherOperatingSystems(di, platform);
  di.register(open, list);

  expect(di.inject(openInjectionToken)).toBe(opened);
  expect(resolveForShell(di.injectMany(listInjectionToken), "fish")).toBe(listed);
});

it("names and tags what it makes", () => {
  expect(open.unitTesting).toMatchObject({
    id: "open-for-unit-testing",
    tags: ["unit-testing-only", "some-tag"],
  });
  expect(list.windows.powershell).toMatchObject({
    id: "list-for-windows-for-powershell",
    tags: ["windows-only"],
  });
});

it("falls back to what is for POSIX shells", () => {
  // The value repeats the family, so the result tells which entry was chosen.
  const entries = (...families: readonly ShellFamily[]) =>
    families.map((shellFamily) => ({ shellFamily, value: shellFamily }));

  expect(resolveForShell(entries("cmd", "posix"), "fish")).toBe("posix");
  // Without a posix entry it throws and does not settle for cmd.
  expect(() => resolveForShell(entries("cmd"), "fish")).toThrow(
    "getInjectableForShells: no posix fallback strategy was registered",
  );
});
