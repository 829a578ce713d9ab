/*
 * Starts the application through tools/start.ts twice on one user data folder. The first run finds
 * no kubeconfig of the user's and must bring a "trial" cluster and take it away at its end; the
 * second finds "mine" and must bring none.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdir, mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { writeKubeconfig } from "./cluster/kubeconfigs.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay } from "./display.ts";

it("brings a cluster along for who has none, and takes nothing but that away again", async () => {
  const home = await mkdtemp(join(tmpdir(), "first-start-"));
  onTestFinished(() => rm(home, { recursive: true, maxRetries: 5 }));
  const userData = join(home, "user-data");
  const pasted = join(userData, "kubeconfigs");
  const display = await startDisplay();
  onTestFinished(display.stop);

  const start = async () => {
    const starting = spawn(
      process.execPath,
      ["tools/start.ts", `--user-data-dir=${userData}`, "--remote-debugging-port=0"],
      { env: { ...display.environment, HOME: home }, stdio: "ignore" },
    );
    // Listens from the start, as an exit that came before the listener would be missed and end
    // would wait for ever.
    const ended = once(starting, "exit");
    onTestFinished(() => {
      starting.kill();
    });

    return {
      page: await connectAsUser(userData),
      // SIGINT is what Ctrl+C sends. The pair [0, null] means that the process ended by itself
      // with code 0 and was not killed by the signal.
      end: async () => {
        starting.kill("SIGINT");
        expect(await ended).toEqual([0, null]);
      },
    };
  };

  // What a run that was killed has left.
  await mkdir(pasted, { recursive: true });
  await writeKubeconfig(join(pasted, "trial"), { name: "gone", server: "https://127.0.0.1:1" });
  const first = await start();
  await first.page.getByRole("treeitem", { name: "trial" }).click();
  await first.end();
  expect(await readdir(pasted)).toEqual([]);

  await writeKubeconfig(join(pasted, "mine"), { name: "mine", server: "https://127.0.0.1:1" });
  const second = await start();
  await second.page.getByRole("treeitem", { name: "mine" }).waitFor();
  // Counted after "mine" is there, since an empty tree would pass too early.
  expect(await second.page.getByRole("treeitem", { name: "trial" }).count()).toBe(0);
  await second.end();
});
