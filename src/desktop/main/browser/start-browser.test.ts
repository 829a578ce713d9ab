/*
 * Starts small Node scripts in place of a browser, and checks how `startBrowser` judges them by
 * their user agent and exit code. The scripts read commands from descriptor 3 and answer on
 * descriptor 4, with a zero byte after each message.
 */
import { mkdtempDisposable, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it } from "vitest";
import { startBrowser } from "./start-browser.ts";

/** Answers as a browser does, and ends when it is told to. */
const getStandIn = (version: number) => `#!${process.execPath}
const { createReadStream, createWriteStream } = require("node:fs");
const answers = createWriteStream("", { fd: 4 });
createReadStream("", { fd: 3 }).on("data", (text) => {
  for (const command of String(text).split("\\0").filter(Boolean).map(JSON.parse)) {
    if (command.method === "Browser.close") {
      process.exit();
    }

    const result = { product: "Edg/999.0.1", userAgent: "Mozilla/5.0 Chrome/${version}.0.0.0 Edg/999.0.0.0" };
    answers.write(JSON.stringify({ id: command.id, result }) + "\\0");
  }
});
`;

it("says so when the browser is too old for the pages", async () => {
  await using folder = await mkdtempDisposable(join(tmpdir(), "ostrel-browser-"));
  const start = async (version: number) => {
    const browser = join(folder.path, `browser-${version}`);
    await writeFile(browser, getStandIn(version), { mode: 0o755 });

    return startBrowser({
      browser,
      userDataFolder: folder.path,
      windowClass: "test",
      publicKeyHash: "",
      switches: [],
    });
  };

  // The script also claims version 999 under another name, so this passes only if the number after
  // "Chrome/" is the one compared.
  await expect(start(137)).rejects.toThrow(
    /^Ostrel needs Chromium 138 or later .*browser-137 is version 137: update it/,
  );
  await (await start(138)).end();
});

it("tries again while the browser of a run that was killed still holds the profile", async () => {
  await using folder = await mkdtempDisposable(join(tmpdir(), "ostrel-browser-"));
  const browser = join(folder.path, "browser");
  const held = join(folder.path, "held");
  // Exists for the first run only: that one deletes it and exits with 21, upon which
  // `startBrowser` waits 200 milliseconds and launches again.
  await writeFile(held, "");
  // Only the first line break is replaced, so the added code lands right below the interpreter
  // line, which must stay first.
  await writeFile(
    browser,
    getStandIn(200).replace(
      "\n",
      `\nconst { existsSync, rmSync } = require("node:fs");
if (existsSync("${held}")) {
  rmSync("${held}");
  process.exit(21);
}
`,
    ),
    { mode: 0o755 },
  );

  const running = await startBrowser({
    browser,
    userDataFolder: folder.path,
    windowClass: "test",
    publicKeyHash: "",
    switches: [],
  });
  await running.end();
});
