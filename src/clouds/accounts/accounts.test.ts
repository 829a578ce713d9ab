import { computed } from "mobx";
import { expect, it } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  type CliCommand,
  registerCommandInjectionToken,
} from "#shell/command-line/main/contracts.ts";
import { readYamlFileInjectable, statInjectable } from "#storage/file-system/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { runTokenCommand } from "#test/clouds/run-token-command.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  azureAksCloud,
  cloudAccountsInjectionToken,
  getCloudAccountsInjectableBunch,
  getTokenStatus,
} from "./contracts.ts";
import {
  getTokenCommandInjectableBunch,
  writeCloudKubeconfigInjectionToken,
} from "./main/contracts.ts";
import { cloudKubeconfigsFeature } from "./main/feature.ts";

it("kubectl gets a credential, or hears why there is none", async () => {
  const command = getTokenCommandInjectableBunch({
    use: "get-some-token <account> <region>",
    short: "Get some token",
    missing: ["Account not specified", "Region not specified"],
    failure: "Failed to get some token",
    getStatus:
      () =>
      async ([account, region]) => {
        if (account === "eve") {
          throw new RangeError("eve has left");
        }

        return getTokenStatus(`${account}@${region}`, new Date(Date.UTC(2026, 0, 31, 12)));
      },
  });
  const di = getMainDiForUnitTesting();
  di.register(command);
  const logError = getOverrideOf(di, logErrorInjectionToken);
  const register = getOverrideOf(di, registerCommandInjectionToken);
  await di.inject(startApplicationInjectionToken)();
  const [registered] = register.mock.lastCall as [CliCommand];

  expect(await runTokenCommand(registered, "anna", "north")).toEqual({
    hasFailed: false,
    output: `{
  "apiVersion": "client.authentication.k8s.io/v1beta1",
  "kind": "ExecCredential",
  "spec": {},
  "status": {
    "token": "anna@north",
    "expirationTimestamp": "2026-01-31T12:00:00.000Z"
  }
}
`,
    errors: "",
  });
  expect(logError).not.toHaveBeenCalled();

  for (const [args, message] of [
    [[], "Error: Account not specified"],
    [["anna"], "Error: Region not specified"],
    [["eve", "north"], "RangeError: eve has left"],
  ] as const) {
    expect(await runTokenCommand(registered, ...args)).toEqual({
      hasFailed: true,
      output: "",
      errors: `Failed to get some token: ${message}\n`,
    });
  }

  expect(logError).toHaveBeenCalledTimes(3);
});

it("the kubeconfig of a cloud's cluster is the user's alone, and runs the command-line client", async () => {
  const di = getMainDiForUnitTesting({
    additionalFeatures: [fsMainFeature, cloudKubeconfigsFeature],
  });
  substitute(di, directoryForUserDataInjectionToken, Promise.resolve("/some-user-data"));

  const written = await di.inject(writeCloudKubeconfigInjectionToken)({
    id: "some-id",
    contextName: "some-cluster",
    server: "https://cluster.example",
    certificateAuthorityData: undefined,
    tokenCommand: ["get-some-token", "anna", "north"],
  });

  const path = written.isOk ? written.value : "";
  const stats = await di.inject(statInjectable)(path);
  expect(stats.isOk && stats.value.mode & 0o777).toBe(0o600);
  expect(await di.inject(readYamlFileInjectable)(path)).toMatchObject({
    value: {
      "current-context": "some-cluster",
      clusters: [{ cluster: { server: "https://cluster.example" } }],
      users: [
        {
          user: {
            exec: {
              command: expect.stringContaining("ostrel-cli"),
              args: ["get-some-token", "anna", "north"],
              env: [{ name: "OSTREL_CLI_API_SOCKET", value: expect.stringContaining("cli") }],
            },
          },
        },
      ],
    },
  });
});

it("the accounts of a cloud are one list, whoever asks", () => {
  const di = getMainDiForUnitTesting();
  const accounts = [{ id: "some-tenant", name: "Some organization" }];
  di.register(
    getCloudAccountsInjectableBunch({
      cloud: azureAksCloud,
      accounts: { instantiate: () => () => computed(() => accounts) },
      add: { instantiate: () => () => () => {} },
      remove: { instantiate: () => () => () => {} },
    }),
  );

  const azureAccounts = di.inject(cloudAccountsInjectionToken.for(azureAksCloud));

  expect(azureAccounts.get()).toBe(accounts);
  expect(di.inject(cloudAccountsInjectionToken.for("azure-aks"))).toBe(azureAccounts);
});
