import { execFileSync, spawnSync } from "node:child_process";
import { describe, expect, it } from "vitest";
import { shellQuoteByFamily } from "./shell-quoting.ts";
import { shellStartupArgsByFamily } from "./shell-startup.ts";
import { detectShellType, shellFamilyOf } from "./shells.ts";

describe("recognising a shell", () => {
  it.each([
    ["C:\\Windows\\System32\\cmd.exe", "cmd", "cmd"],
    ["C:\\Windows\\System32\\WindowsPowerShell\\v1.0\\PowerShell.exe", "powershell", "powershell"],
    ["/usr/bin/pwsh", "powershell", "powershell"],
    ["/bin/bash", "bash", "posix"],
    ["/bin/zsh", "zsh", "posix"],
    ["/opt/homebrew/bin/fish", "fish", "fish"],
    ["/home/bashir/bin/fish", "fish", "fish"],
    ["/bin/sh", "sh", "posix"],
    ["C:\\Program Files\\Git\\bin\\sh.exe", "sh", "posix"],
    ["/usr/bin/nu", "unknown", "posix"],
  ])("takes %s for %s", (path, shellType, family) => {
    expect(detectShellType(path)).toBe(shellType);
    expect(shellFamilyOf(detectShellType(path))).toBe(family);
  });

  it("takes what it does not know for PowerShell when asked so", () => {
    expect(detectShellType("C:\\nu.exe", true)).toBe("powershell");
    expect(detectShellType("/bin/zsh", true)).toBe("zsh");
  });
});

const shells = [
  { shell: "sh", family: "posix", extra: ["-u"] },
  { shell: "bash", family: "posix", extra: ["--norc"] },
  { shell: "zsh", family: "posix", extra: ["-f"] },
  { shell: "fish", family: "fish", extra: ["--no-config"] },
] as const;

describe.each(shells)("$shell", ({ shell, family, extra }) => {
  const isMissing = spawnSync(shell, ["-c", "exit"]).error !== undefined;

  it
    .skipIf(isMissing)
    .each([
      "it's",
      "",
      " a  b ",
      "a\\'b\\",
      "$HOME `id` $(id) ~ * ! \\n %s",
      'two\nlines; "more" & ‘more’',
    ])("reads %j back as it was", (text) => {
    const command = `printf '[%s]' ${shellQuoteByFamily[family](text)}`;

    expect(execFileSync(shell, ["-c", command], { encoding: "utf8" })).toBe(`[${text}]`);
  });

  it.skipIf(isMissing)("runs a command, then goes on as the user's shell", () => {
    const startupArguments = shellStartupArgsByFamily[family](shell, "export A='1 2'", extra);

    // What the user types comes through a pipe of sh: fish refuses the sockets that Node.js gives it.
    const output = execFileSync(
      "sh",
      ["-c", 'echo "$0" | "$@"', 'printf "[%s]" "$A"', shell, ...startupArguments],
      { encoding: "utf8" },
    );

    expect(output).toBe("[1 2]");
  });
});

describe("cmd", () => {
  it.each([
    ["it's", `"it's"`],
    ['say "hi" & go', '"say ""hi"" & go"'],
    ["100%", '"100"^%""'],
    ["%PATH%", '""^%"PATH"^%""'],
    ["one\r\ntwo\nthree", '"one two three"'],
    ["C:\\my files\\", '"C:\\my files\\\\"'],
    ["C:\\%USER%", '"C:\\\\"^%"USER"^%""'],
  ])("has %j quoted as %s", (text, quoted) => {
    expect(shellQuoteByFamily.cmd(text)).toBe(quoted);
  });

  it("stays open after the command", () => {
    expect(shellStartupArgsByFamily.cmd("cmd.exe", "cls", ["/Q"])).toEqual(["/Q", "/K", "cls"]);
  });
});

describe("PowerShell", () => {
  it("has every kind of single quote doubled", () => {
    expect(shellQuoteByFamily.powershell("it's ‘a’ ‚b‛ $c")).toBe("'it''s ‘‘a’’ ‚‚b‛‛ $c'");
  });

  it.each([
    [[], ["-NoExit", "-Command", "C"]],
    [["-NoLogo"], ["-NoLogo", "-NoExit", "-Command", "C"]],
    [
      ["-NoLogo", "-NoExit", "-Command", "Get-Date"],
      ["-NoLogo", "-NoExit", "-Command", "Get-Date\nC"],
    ],
    [
      ["-c", "cd", "D:\\"],
      ["-NoExit", "-Command", "cd D:\\\nC"],
    ],
    [
      ["-noexit", "-COMMAND", " "],
      ["-noexit", "-Command", "C"],
    ],
  ])("started with %j gets %j", (extra, expected) => {
    expect(shellStartupArgsByFamily.powershell("pwsh", "C", extra)).toEqual(expected);
  });
});
