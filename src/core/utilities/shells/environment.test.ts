import { afterEach, describe, expect, it, vi } from "vitest";
import { clearAgentSessionEnvVars, unionPATHs } from "./environment.ts";

afterEach(() => {
  vi.unstubAllGlobals();
});

describe("unionPATHs", () => {
  it.each([
    ["Linux x86_64", ["/a:/b", "/b:/c", "", undefined, "/a/:"], "/a:/b:/c:/a/"],
    ["MacIntel", ["/a", "/b"], "/a:/b"],
    ["Win32", ["C:\\x;C:\\y", "C:\\x"], "C:\\x;C:\\y"],
  ])("joins folders on %s", (platform, paths, joined) => {
    vi.stubGlobal("navigator", { platform });

    expect(unionPATHs(...paths)).toBe(joined);
  });
});

it("clears the variables of sessions, and no others", () => {
  const environment = {
    HOME: "/root",
    PATH: "/bin",
    CLAUDECODE: "1",
    TRACEPARENT: "00",
    traceparent: "x",
  };

  expect(clearAgentSessionEnvVars(environment)).toEqual({
    HOME: "/root",
    PATH: "/bin",
    traceparent: "x",
  });
});
