import { expect, it } from "vitest";
import { getCliProgram, getCliSocket } from "./places.ts";

it.each([
  [{ platform: "linux" }, "unix:///home/anna/.k8sostrel/cli.sock"],
  [{ platform: "darwin", isDevelopment: true }, "unix:///home/anna/.k8sostrel/cli-dev.sock"],
  [{ platform: "win32", userName: "anna" }, "\\\\.\\pipe\\ostrel-cli-anna"],
  [{ platform: "win32", isDevelopment: true }, "\\\\.\\pipe\\ostrel-cli-dev-"],
])("the application listens for %o on %s", (place, address) => {
  const socket = getCliSocket({ homeFolder: "/home/anna", ...place });

  expect(socket).toEqual({ path: address.replace("unix://", ""), address });
});

it.each([
  ["darwin", "arm64", "cli/bin/ostrel-cli-darwin-arm64"],
  ["win32", "x64", "cli/bin/ostrel.exe"],
])("the client for %s on %s is %s", (platform, architecture, program) => {
  expect(getCliProgram(platform, architecture)).toBe(program);
});
