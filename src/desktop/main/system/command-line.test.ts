/*
 * Checks on a single argument list which parts count as switches and what values they get.
 */
import { expect, it } from "vitest";
import { createCommandLine } from "./command-line.ts";

it("knows the switches before a lone --", () => {
  const commandLine = createCommandLine([
    "/usr/bin/ostrel",
    "--user-data-dir=/a=b",
    "--hidden",
    "--proxy-server=localhost:1",
    "ostrel://open?--link=1",
    "--",
    "--not-a-switch",
  ]);

  // The name ends at the first equals sign, so the value keeps its own one.
  expect(commandLine.valueOf("user-data-dir")).toBe("/a=b");
  expect(commandLine.valueOf("proxy-server")).toBe("localhost:1");
  expect(commandLine.valueOf("hidden")).toBe("");
  // "link" stands inside an address that doesn't begin with dashes.
  expect(
    ["hidden", "proxy-server", "link", "not-a-switch", ""].filter(commandLine.hasSwitch),
  ).toEqual(["hidden", "proxy-server"]);
});
