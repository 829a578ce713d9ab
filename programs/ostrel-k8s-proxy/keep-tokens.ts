import * as fs from "node:fs";
import { readFile, rm, writeFile } from "node:fs/promises";
import { setTimeout } from "node:timers/promises";
import { parseDocument } from "yaml";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { writeAtomically } from "#storage/file-system/main/write-atomically.ts";
import { tell } from "./tell.ts";

export type Tokens = { readonly idToken: string; readonly refreshToken: string };

/** In milliseconds. Kubectl needs its lock for a moment only, and one that a killed kubectl has left stays. */
const longestWait = 3_000;

/** Holds the lock that kubectl takes before it writes a kubeconfig. */
const whileKubectlWaits = async (kubeconfig: string, write: () => Promise<void>) => {
  const lock = `${kubeconfig}.lock`;
  const take = () =>
    writeFile(lock, "", { flag: "wx" }).then(
      () => "ours",
      ({ code }: NodeJS.ErrnoException) => (code === "EEXIST" ? "taken" : "impossible"),
    );
  const end = Date.now() + longestWait;
  let state = await take();

  while (state === "taken" && Date.now() < end) {
    await setTimeout(50);
    state = await take();
  }

  try {
    await write();
  } finally {
    await (state === "ours" && rm(lock, { force: true }));
  }
};

const mostAttempts = 5;

const keepTokensIn = (kubeconfig: string, spent: string, tokens: Tokens): Promise<void> =>
  whileKubectlWaits(kubeconfig, async () => {
    for (let attempt = 1; ; attempt += 1) {
      try {
        await replaceTokens(kubeconfig, spent, tokens);

        return;
      } catch (error) {
        // Editors don't ask for the lock.
        if ((error as NodeJS.ErrnoException).code !== "ESTALE" || attempt === mostAttempts) {
          throw error;
        }
      }
    }
  });

/**
 * Keeps new tokens where kubectl and the processes of other clusters look for them, too, in place of a spent one. By
 * that, some issuers would end the whole login.
 */
export const keepTokens = async (
  kubeconfigs: Iterable<string>,
  spent: string,
  tokens: Tokens,
): Promise<void> => {
  for (const kubeconfig of kubeconfigs) {
    const text = await readFile(kubeconfig, "utf8").catch(() => "");

    if (text.includes(spent)) {
      await keepTokensIn(kubeconfig, spent, tokens).catch((error) =>
        tell(`The new login could not be kept: ${formatUnknownError(error)}`),
      );
    }
  }
};

const replaceTokens = async (
  kubeconfig: string,
  spent: string,
  { idToken, refreshToken }: Tokens,
) => {
  const text = await readFile(kubeconfig, "utf8");
  const document = parseDocument(text);
  const { users } = document.toJS() as { readonly users: readonly unknown[] };

  for (const index of users.keys()) {
    const path = ["users", index, "user", "auth-provider", "config"];

    if (document.getIn([...path, "refresh-token"]) === spent) {
      document.setIn([...path, "id-token"], idToken);
      document.setIn([...path, "refresh-token"], refreshToken);
    }
  }

  await writeAtomically(fs, kubeconfig, String(document), { replaces: text });
};
