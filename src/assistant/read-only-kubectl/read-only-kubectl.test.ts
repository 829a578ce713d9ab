/*
 * Pins down which kubectl commands run without a question to the user, and in what form they reach
 * kubectl. The tables feed command lines to getKubectlRefusal, which gives undefined for a command
 * that may run and otherwise a text with the reason. The last two tests hand readWithKubectl a
 * runner of their own, so they need neither kubectl nor a cluster.
 */
import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { describe, expect, it, vi } from "vitest";
import { getKubectlRefusal, readWithKubectl } from "./contracts.ts";

/**
 * Splits at single spaces and knows no quotes, so an argument in these tables can't contain a
 * space.
 */
const refusalOf = (command: string) => getKubectlRefusal(command.split(" "));

describe("kubectl, where nobody is asked", () => {
  it.each([
    "get pods -A",
    "get pods -nflux -o yaml",
    "get pod web -n secrets -o yaml",
    "get pods -l kind=-f --as admin",
    "get --as admin --sort-by .spec.nodeName pods",
    "get secrets --sort-by={.metadata.creationTimestamp}",
    "get sealedsecrets -o yaml",
    "get secrets -A",
    "get secrets -owide",
    "get secret/key -o name",
    "describe secret key -n shop",
    "logs web -c sidecar -p --tail 20",
    "top nodes --no-headers",
    "config view",
    "config get-contexts -o name",
    "auth can-i list pods",
  ])("may run: %s", (command) => {
    expect(refusalOf(command)).toBeUndefined();
  });

  it.each([
    "get secrets -o yaml",
    "get secrets -oYAML",
    "get secrets -Aojson",
    "get -o=jsonpath={.items[0].data} Secrets",
    "get pods,secrets.v1. --output go-template={{.}}",
    "get -n shop secret/key --template {{.data}}",
    "get secrets -o name -o custom-columns=V:.data",
    "get -n -o secrets -o yaml",
    "get --show-labels secret key -o kyaml",
  ])("shows no values of Secrets: %s", (command) => {
    // The refusal has to name both commands in this order. In "get -n -o secrets -o yaml" the
    // first -o is the value of -n, so "secrets" is still the kind that is read, and yaml the
    // output.
    expect(refusalOf(command)).toMatch(/"get secrets".*"describe secret"/);
  });

  // The second column is a part of the refusal. In "-Av=8" the letter A takes no value, so v=8 is
  // an option of its own, and the refusal names -v.
  it.each([
    ["get pods -Av=8", "option -v is not allowed"],
    ["get pods --kubeconfig=/tmp/other", "option --kubeconfig is not allowed"],
    ["get pods -shttps://elsewhere", "option -s is not allowed"],
    ["get -Rf https://elsewhere/pod.yaml", "option -R is not allowed"],
    ["get pods --context other", '"get" takes: -A, --all-namespaces; -l, --selector='],
    ["logs web -pf", "option -f is not allowed"],
    ["get pods -Aw", "option -w is not allowed"],
    ["get pods -- --raw=/api", "option -- is not allowed"],
    ["get pods -n", "option -n needs a value"],
    ["get pods -o jsonpath-file=/etc/passwd", "None is read from a file"],
    ["get secrets --sort-by=.data.password", "by their .metadata or .type only"],
    ["get secrets --sort-by=.metadata.annotations.last", "by their .metadata or .type only"],
    ["config -n x set-context x", '"config set-context" is not allowed'],
    ["auth reconcile", '"auth reconcile" is not allowed'],
    ["config", 'After "config" comes one of'],
    ["delete pod web", "mutating operation"],
    ["--context=x get pods", "Unknown command"],
  ])("doesn't run: %s", (command, told) => {
    expect(refusalOf(command)).toContain(told);
  });
});

it("gives kubectl each option with its value, so that it reads them as we do", async () => {
  const run = vi.fn(async () => "pods");
  // The n in "-An" takes the next argument, "-l", as its value, though that looks like an option.
  // So the namespace is "-l", and "--selector" is read afresh with "a=b".
  await readWithKubectl(["get", "-An", "-l", "--selector", "a=b", "pods", "--no_headers"], run);

  expect(run).toHaveBeenCalledWith([
    ...["get", "pods", "--all-namespaces=true", "--namespace=-l", "--selector=a=b"],
    "--no-headers=true",
  ]);
});

it("tells a model what to do about kubectl's failures", async () => {
  // Output beyond 1000 bytes makes execFile reject, as does an exit code other than 0.
  const run = async (script: string) =>
    (await promisify(execFile)("sh", ["-c", script], { maxBuffer: 1000 })).stdout;
  const tooMuch = () => run("head -c 2000 /dev/zero");

  await expect(readWithKubectl(["logs", "web"], tooMuch)).rejects.toThrow(/--tail=.*--since=/);
  await expect(readWithKubectl(["get", "pods"], tooMuch)).rejects.toThrow("Ask for less");
  // "can-i" answers "no" with exit code 1. That is an answer and no failure, so the output has to
  // come back.
  expect(
    await readWithKubectl(["auth", "can-i", "list", "pods"], () => run("echo no; exit 1")),
  ).toBe("no\n");
});
