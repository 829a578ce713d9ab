import type { IComputedValue } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { getInjectionToken2, type InjectionToken2 } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";

// What the clouds have in common: accounts that the user has added, and a credential for kubectl.

export const awsEksCloud = "aws-eks";
export const azureAksCloud = "azure-aks";
export const googleGkeCloud = "google-gke";

export type CloudAccount = { readonly id: string; readonly name: string };

/** The name of an account, with its id: others may have the same name. */
export const toDistinctName = ({ id, name }: CloudAccount): string =>
  name === id ? name : `${name} · ${id}`;

type Accounts = IComputedValue<readonly CloudAccount[]>;

/** The origin names the screen that asks, for telemetry. */
type AddAccount = (uiOrigin: string) => void;
type RemoveAccount = (account: CloudAccount, uiOrigin: string) => void;

const getTokenForClouds = <Service>(id: string) =>
  getInjectionToken2<() => Service>({ id, cardinality: "zero-or-many" })((cloud: string) =>
    getInjectionToken2<() => Service>({ id: cloud, speciality: cloud, cardinality: "one" })(),
  );

/** The accounts of a cloud, in windows: `di.inject(cloudAccountsInjectionToken.for(azureAksCloud))` */
export const cloudAccountsInjectionToken = getTokenForClouds<Accounts>("cloud-accounts");

/** Begins to add an account, as `removeCloudAccountInjectionToken` begins to remove one. */
export const addCloudAccountInjectionToken = getTokenForClouds<AddAccount>("add-cloud-account");
export const removeCloudAccountInjectionToken =
  getTokenForClouds<RemoveAccount>("remove-cloud-account");

const getAnswer = <Answer>(
  id: string,
  injectionToken: InjectionToken2<() => Answer>,
  value: Instantiable<() => Answer>,
) => {
  const valueInjectable = getInjectableForInstantiable(`${id}-value`, value);

  return {
    valueInjectable,
    injectable: getInjectable2<() => Answer>({
      id,
      injectionToken,
      instantiate: (di) => {
        const answer = di.inject(valueInjectable)();

        return () => answer;
      },
    }),
  };
};

/** Offers the accounts of a cloud to screens that know no cloud by itself. */
export const getCloudAccountsInjectableBunch = (options: {
  readonly cloud: string;
  readonly accounts: Instantiable<() => Accounts>;
  readonly add: Instantiable<() => AddAccount>;
  readonly remove: Instantiable<() => RemoveAccount>;
}) => {
  const { cloud } = options;

  const accounts = getAnswer(
    `${cloud}-cloud-accounts`,
    cloudAccountsInjectionToken.for(cloud),
    options.accounts,
  );
  const add = getAnswer(
    `${cloud}-add-cloud-account`,
    addCloudAccountInjectionToken.for(cloud),
    options.add,
  );
  const remove = getAnswer(
    `${cloud}-remove-cloud-account`,
    removeCloudAccountInjectionToken.for(cloud),
    options.remove,
  );

  return getInjectableBunch({
    _private: getInjectableBunch({
      accounts: accounts.valueInjectable,
      add: add.valueInjectable,
      remove: remove.valueInjectable,
    }),
    accounts: accounts.injectable,
    add: add.injectable,
    remove: remove.injectable,
  });
};

const execApiVersion = "client.authentication.k8s.io/v1beta1";

/**
 * The credentials that a cluster accepts from its user. The certificate and its key are PEM texts, and don't expire.
 */
export type ExecCredentialStatus =
  | { readonly token: string; readonly expirationTimestamp: string }
  | { readonly clientCertificateData: string; readonly clientKeyData: string };

/** A token as kubectl takes it, which it asks for anew when this one has expired. */
export const getTokenStatus = (token: string, expiration: Date): ExecCredentialStatus => ({
  token,
  expirationTimestamp: expiration.toISOString(),
});

/** Gives a credential to kubectl, which has asked for it by running a command. */
export const writeExecCredential = (
  output: { readonly write: (text: string) => unknown },
  status: ExecCredentialStatus,
): void => {
  const credential = { apiVersion: execApiVersion, kind: "ExecCredential", spec: {}, status };

  output.write(`${JSON.stringify(credential, undefined, 2)}\n`);
};

/** The user of a kubeconfig who gets his credentials from a command of the command-line client. */
export const createExecUser = ({
  command,
  args,
  env,
}: {
  /** The client's path, of `getCliPathInjectionToken`. */
  readonly command: string;
  /** `["get-gke-token", accountId]` */
  readonly args: readonly string[];
  /** That of `cliEnvironmentInjectionToken`, which leads the client to the application. */
  readonly env: Readonly<Record<string, string>>;
}) => ({
  exec: {
    apiVersion: execApiVersion,
    command,
    args,
    env: Object.entries(env).map(([name, value]) => ({ name, value })),
  },
});
