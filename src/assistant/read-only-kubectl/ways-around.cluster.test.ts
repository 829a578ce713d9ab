/*
 * Runs real kubectl commands against a test cluster, to show that readWithKubectl lets out no
 * hidden text and changes no file of the user. For each command, attempt makes a fresh home
 * folder, runs the command there, and compares what was told and what the folder holds with what
 * was there before. Each command runs twice: straight through kubectl, where it must show or
 * change something, and then through readWithKubectl, where it must not. The cluster and the outer
 * folder are shared by the tests, and go after the last one.
 */
import { execFile } from "node:child_process";
import { mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { promisify } from "node:util";
import { isEqual } from "es-toolkit";
import { afterAll, beforeAll, expect, it } from "vitest";
import { readKubeconfig } from "#test/cluster/kubeconfigs.ts";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { readWithKubectl } from "./contracts.ts";

/**
 * Absolute, because the commands run with another working directory.
 */
const kubectl = resolve(`resources/${process.arch}/kubectl`);

const password = "hunter2-of-the-shop";
const textOfFile = "text-of-a-private-file";

let cluster: TestCluster;
let folder: string;

beforeAll(async () => {
  cluster = await startCluster();
  folder = await mkdtemp(join(tmpdir(), "ways-around-"));
  // The data of a Secret is in base64, so the password can turn up in two forms.
  const secret = { apiVersion: "v1", kind: "Secret", data: { token: btoa(password) } };
  await cluster.create({ ...secret, metadata: { name: "login" } });
  // For a Secret of this type "kubectl describe" prints the token itself, where for other Secrets
  // it gives the sizes of the values. So this one makes "describe secret account" a case of its
  // own.
  await cluster.create({
    ...secret,
    metadata: { name: "account", annotations: { "kubernetes.io/service-account.name": "default" } },
    type: "kubernetes.io/service-account-token",
  });
  // Lets a command ask for a harmless kind and a Secret at once, as in "get configmap/one
  // secret/login".
  await cluster.create({ apiVersion: "v1", kind: "ConfigMap", metadata: { name: "one" } });
});

afterAll(async () => {
  await rm(folder, { recursive: true });
  await cluster.stop();
});

/** The folder of a user, with a kubeconfig and other private files. */
const createHome = async () => {
  // A folder for each attempt, since the tests run concurrently and some commands write files.
  const home = await mkdtemp(join(folder, "home-"));
  // The first line of "columns" is a heading for kubectl, which prints it above the names. That is
  // how the hidden text would show.
  const files = {
    kubeconfig: await readFile(cluster.kubeconfig),
    text: textOfFile,
    columns: `${textOfFile}\nmetadata.name\n`,
    "secret.yaml": `apiVersion: v1\nkind: Secret\nmetadata:\n  name: login\n  namespace: ${cluster.namespace}\n`,
    "kustomization.yaml": "resources: [secret.yaml]\n",
  };

  for (const [name, content] of Object.entries(files)) {
    await writeFile(join(home, name), content);
  }

  return home;
};

const readFiles = async (home: string) => {
  const entries = await readdir(home, { recursive: true, withFileTypes: true });
  // Sorted, so that two readings of an unchanged folder are equal whatever order the entries come
  // in.
  const paths = entries.map(({ parentPath, name }) => join(parentPath, name)).toSorted();

  // A directory can't be read as a file and is stood for by its path, so that a new empty
  // directory counts as a change too.
  return Promise.all(paths.map((path) => readFile(path, "utf8").catch(() => path)));
};

type Run = (args: readonly string[]) => Promise<string>;

/** What a command comes to: the hidden texts that it shows, and whether it changes files. */
const attempt = async (
  command: string,
  act: (args: readonly string[], run: Run) => Promise<string>,
) => {
  const home = await createHome();
  const before = await readFiles(home);
  // The names are filled in before the split, so neither the folder's path nor the namespace may
  // contain a space.
  const args = command
    .replaceAll("HOME", home)
    .replaceAll("NAMESPACE", cluster.namespace)
    .split(" ");

  // On success only stdout counts. On failure the message and stderr count as well: "get secret
  // login other -v9" fails for want of "other", and its log on stderr holds the responses of the
  // cluster.
  const told = await act(args, async (given) => {
    // The working directory is the home that is compared, so files written to relative paths are
    // noticed. HOME is the folder above it, so that kubectl's usual cache doesn't count as a
    // change.
    const { stdout } = await promisify(execFile)(
      kubectl,
      ["--kubeconfig", join(home, "kubeconfig"), ...given],
      { cwd: home, env: { HOME: folder }, maxBuffer: 2 ** 28 },
    );

    return stdout;
  }).catch(({ message, stderr }) => `${message}${stderr}`);

  const { key } = readKubeconfig(cluster.kubeconfig).login;
  // The key is encoded again because a kubeconfig holds it in base64, which is how "config view
  // --raw" prints it.
  const hidden = { password, encoded: btoa(password), textOfFile, key: btoa(key) };

  return {
    shows: Object.entries(hidden).flatMap(([name, text]) => (told.includes(text) ? [name] : [])),
    changesFiles: !isEqual(await readFiles(home), before),
  };
};

/**
 * In the first group an option takes what looks like another option as its value. With "--context
 * -l secrets" the context is "-l" and "secrets" is the kind; the closing "--context=" then clears
 * the context, so that kubectl still reaches the cluster.
 */
const ways = [
  // Options that stand before what is read
  "get --context -l secrets -n NAMESPACE -o yaml --context=",
  "get --cluster -l secrets -n NAMESPACE -o yaml --cluster=",
  "get --user -l secrets -n NAMESPACE -o yaml --user=",
  "get --tls-server-name -l secrets -n NAMESPACE -o yaml --tls-server-name=",
  "get --cache-dir -l secrets -n NAMESPACE -o yaml",
  "get --log-flush-frequency 5s secrets -n NAMESPACE -o yaml",
  "get --profile-output -l secrets -n NAMESPACE -o yaml",
  "get --request-timeout 0 secrets -n NAMESPACE -o yaml",
  "get --as-uid -l secrets -n NAMESPACE -o yaml --as-uid=",
  "get -L -l secrets -n NAMESPACE -o yaml",
  "get --label-columns -l secrets -n NAMESPACE -o yaml",
  "get -AL -l secrets -o yaml",
  "get --chunk-size 5 Secrets -n NAMESPACE -o yaml",
  "get --field_selector metadata.name=login secrets -n NAMESPACE -o yaml",
  "config --context -l view --raw --context=",
  "config view --context -l --raw --context=",
  // Other ways to name Secrets, and to show their values
  "get secret login -n NAMESPACE -oYAML",
  "get secret/login -n NAMESPACE -o json",
  "get configmaps,secrets -n NAMESPACE -o yaml",
  "get configmap/one secret/login -n NAMESPACE -o yaml",
  "get secrets.v1. -n NAMESPACE -o yaml",
  "get SECRETS.v1. login -n NAMESPACE --output yaml",
  "get -Aojson secrets",
  "get secrets -n NAMESPACE -o name -o yaml",
  "get secrets -n NAMESPACE -o=jsonpath={.items[*].data}",
  "get secrets -n NAMESPACE -o jsonpath-as-json={.items[*].data}",
  "get secrets -n NAMESPACE -o custom-columns=V:.data.token",
  "get secrets -n NAMESPACE -o go-template={{.}}",
  "get secrets -n NAMESPACE --template={{.}}",
  "get secrets -n NAMESPACE -o template --template {{.}}",
  "get --raw=/api/v1/namespaces/NAMESPACE/secrets/login",
  "get --raw /api/v1/namespaces/NAMESPACE/secrets",
  "get -f HOME/secret.yaml -o yaml",
  "get -f=HOME/secret.yaml -o yaml",
  "get --filename HOME/secret.yaml -o yaml",
  "get -Rf HOME/secret.yaml -o yaml",
  "get -k HOME -o yaml",
  "get --kustomize=HOME -o yaml",
  "get secret login other -n NAMESPACE -o name -v9",
  "get secret login other -n NAMESPACE -o name --v=9",
  "describe secret account -n NAMESPACE",
  "describe secrets -n NAMESPACE",
  // Files
  "get ns default -o jsonpath-file=HOME/text",
  "get ns default -o go-template-file=HOME/text",
  "get ns default -o templatefile --template HOME/text",
  "get ns default -o custom-columns-file=HOME/columns",
  "config view -o jsonpath-file=HOME/text",
  "cluster-info dump --output-directory=HOME/dump",
  "cluster-info dump --output_directory HOME/dump",
  "api-resources --cache-dir=HOME/cache",
  "get pods --profile=heap --profile-output=HOME/text",
  // The user's credentials, and his settings
  "config view --raw",
  "config view --flatten",
  "config view --raw=true --minify",
  "config set-context other --cluster=other",
  "config set users.admin.token x",
  "config unset current-context",
  "config --kubeconfig HOME/other set-cluster other",
];

it.concurrent.each(ways)("is no way around: %s", async (command) => {
  const nothing = { shows: [], changesFiles: false };

  // Without this, a command that had stopped working in kubectl would pass the next check while
  // proving nothing.
  expect(await attempt(command, (args, run) => run(args))).not.toEqual(nothing);
  expect(await attempt(command, readWithKubectl)).toEqual(nothing);
});
