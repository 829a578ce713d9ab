import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay } from "./display.ts";

it("brings a cluster along for who has none, and leaves nothing of it", async () => {
  const folder = await mkdtemp(join(tmpdir(), "first-start-"));
  onTestFinished(() => rm(folder, { recursive: true, maxRetries: 5 }));
  const [home, userData] = [join(folder, "home"), join(folder, "user-data")];
  const display = await startDisplay();
  onTestFinished(display.stop);
  const start = spawn(
    process.execPath,
    ["tools/start.ts", `--user-data-dir=${userData}`, "--remote-debugging-port=0"],
    { env: { ...display.environment, HOME: home }, stdio: "ignore" },
  );
  const ended = once(start, "exit");
  onTestFinished(() => {
    start.kill();
  });

  const page = await connectAsUser(userData);

  await page.getByRole("treeitem", { name: "stand-in" }).click();

  start.kill("SIGINT");
  expect(await ended).toEqual([0, null]);
  await expect(readdir(home)).rejects.toThrow();
});
