import { describe, expect, it } from "vitest";
import { getAnswerOfKubectl, getKubectlRefusal } from "./contracts.ts";

const refusalOf = (command: string) => getKubectlRefusal(command.split(" "));

describe("kubectl, where nobody is asked", () => {
  it.each([
    "get pods -A",
    "get pods -nflux -o yaml",
    "get pod web -n secrets -o yaml",
    "get pods -l kind=-f --as admin",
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
    expect(refusalOf(command)).toMatch(/"get secrets".*"describe secret"/);
  });

  it.each([
    ["get --raw=/api/v1/namespaces/x/secrets/y", "--raw"],
    ["get pods -v8", "-v"],
    ["get pods -Av=8", "-v"],
    ["get pods --v 9", "--v"],
    ["get pods --kubeconfig=/tmp/other", "--kubeconfig"],
    ["get pods -shttps://elsewhere", "-s"],
    ["get -Rf https://elsewhere/pod.yaml", "-f"],
    ["get -k .", "-k"],
    ["cluster-info dump --output_directory=/home", "--output-directory"],
    ["logs web -pf", "-f"],
    ["get pods --watch-only", "--watch-only"],
    ["get pods -Aw", "-w"],
    ["get pods -o jsonpath-file=/etc/passwd", "read from a file"],
    ["get pods -o templatefile --template=/etc/passwd", "read from a file"],
    ["get pods -- --raw=/api", "--"],
    ["config view --raw", "--raw"],
    ["config view --flatten", "--flatten"],
    ["config set-credentials admin --exec-command=sh", "config set-credentials"],
    ["config --minify set-context x", "config --minify"],
    ["auth reconcile -f https://elsewhere", "auth reconcile"],
    ["config", "config"],
  ])("doesn't run: %s", (command, told) => {
    expect(refusalOf(command)).toContain(told);
  });
});

it("hides the tokens that describing a Secret shows", () => {
  const output = "Data\n====\nca.crt:  1107 bytes\ntoken:   eyJh.b.c\n";

  expect(getAnswerOfKubectl(["describe", "secret", "x"], output)).toBe(
    "Data\n====\nca.crt:  1107 bytes\ntoken:   (hidden)\n",
  );
});
