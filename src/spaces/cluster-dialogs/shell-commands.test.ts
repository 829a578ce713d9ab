import { execFileSync } from "node:child_process";
import { expect, it } from "vitest";
import { parse } from "yaml";
import { getInstallCommand, setEnvironments } from "./shell-commands.ts";

const options = {
  quarnUrl: "https://relay.example",
  quarnToken: "s3cret",
  clusterId: "c1",
  spaceName: "shop",
  autoUpdateUrl: "https://platform.example/agent.yml",
};

it("gives the command that installs the agent", () => {
  expect(getInstallCommand("posix", options.autoUpdateUrl, options)).toBe(
    "curl https://platform.example/agent.yml --output quarn-agent.yml --silent && export OSTREL_PLATFORM_K8S_CLUSTER_ID='c1' OSTREL_PLATFORM_SPACE_NAME='shop' QUARN_SERVER='https://relay.example' AUTO_UPDATE_URL='https://platform.example/agent.yml' QUARN_TOKEN='s3cret' && envsubst < quarn-agent.yml | kubectl apply -f -",
  );
  expect(getInstallCommand("powershell", options.autoUpdateUrl, options)).toBe(
    String.raw`Invoke-WebRequest -Uri https://platform.example/agent.yml -OutFile quarn-agent.yml; $env:OSTREL_PLATFORM_K8S_CLUSTER_ID='c1'; $env:OSTREL_PLATFORM_SPACE_NAME='shop'; $env:QUARN_SERVER='https://relay.example'; $env:AUTO_UPDATE_URL='https://platform.example/agent.yml'; $env:QUARN_TOKEN='s3cret'; (Get-Content -Path "quarn-agent.yml" -Raw) -replace '\$OSTREL_PLATFORM_K8S_CLUSTER_ID', $env:OSTREL_PLATFORM_K8S_CLUSTER_ID -replace '\$OSTREL_PLATFORM_SPACE_NAME', $env:OSTREL_PLATFORM_SPACE_NAME -replace '\$QUARN_SERVER', $env:QUARN_SERVER -replace '\$AUTO_UPDATE_URL', $env:AUTO_UPDATE_URL -replace '\$QUARN_TOKEN', $env:QUARN_TOKEN | Set-Content -Path "quarn-agent.yml"; Get-Content -Path "quarn-agent.yml" -Raw | kubectl apply -f -`,
  );
});

it.each(["shop", "123", "true", "it's", "a: b # c", "'quoted'", "$(date) `id`"])(
  "brings the space %s into the manifest as a text",
  (spaceName) => {
    const script = `${setEnvironments.posix({ ...options, spaceName })} && printf 'name: %s' "$OSTREL_PLATFORM_SPACE_NAME"`;

    expect(parse(execFileSync("sh", ["-c", script], { encoding: "utf8" }))).toEqual({
      name: spaceName,
    });
  },
);
