import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// The user's profiles are those of the files that the tools of AWS share: `~/.aws/config` and
// `~/.aws/credentials`. The merged files tell what a profile means, the raw ones are there to be changed.

/** The settings of a section by their keys. Nested ones belong to the value of the key above them. */
export type AwsSettings = Readonly<Record<string, string | undefined>>;

/** Both files by the names of profiles. Settings of sign-ins stand under "sso-session." and their name. */
export type AwsSharedFiles = {
  readonly configFile: Readonly<Record<string, AwsSettings | undefined>>;
  readonly credentialsFile: Readonly<Record<string, AwsSettings | undefined>>;
};

/** A file by its headers as they stand between the brackets, without quotes: "default", "profile work". */
export type RawSections = Map<string, Map<string, string>>;

/**
 * What a file is to say: all its sections, or what happens to those that it has when it is written. Such a change can
 * throw to refuse, and may run several times. Whoever gives all sections undoes what others have written since.
 */
export type RawChange = RawSections | ((sections: RawSections) => unknown);

export const loadAwsSharedConfigFilesInjectionToken = getServiceInjectionToken<
  () => Promise<Result<AwsSharedFiles, Error>>
>("load-aws-shared-config-files-injection-token");

export const readIniFileInjectionToken =
  getServiceInjectionToken<(path: string) => Promise<Result<RawSections, Error>>>("read-ini-file");

export const loadRawSharedConfigFileInjectionToken = getServiceInjectionToken<
  () => Promise<Result<RawSections, Error>>
>("load-raw-shared-config-file");

export const loadRawSharedCredentialsFileInjectionToken = getServiceInjectionToken<
  () => Promise<Result<RawSections, Error>>
>("load-raw-shared-credentials-file");

/** Changes only the lines of what differs from the file, and makes the file if there is none but for nothing. */
export const writeIniFileInjectionToken =
  getServiceInjectionToken<
    (options: {
      readonly configFile: RawChange;
      readonly filePath: string;
    }) => Promise<Result<undefined, Error>>
  >("write-aws-file");

export const writeSharedConfigFileInjectionToken = getServiceInjectionToken<
  (change: RawChange) => Promise<Result<undefined, Error>>
>("write-shared-config-file");

export const writeSharedCredentialsFileInjectionToken = getServiceInjectionToken<
  (change: RawChange) => Promise<Result<undefined, Error>>
>("write-shared-credentials-file");

/**
 * Lets one change of the files follow the other, each from its first read to its last write. Whoever
 * changes them does it in here:
 *
 *     changeAwsFiles(async () => { … })
 */
export const changeAwsFilesInjectionToken =
  getServiceInjectionToken<<Outcome>(change: () => Promise<Outcome>) => Promise<Outcome>>(
    "change-aws-files",
  );

const findProfile = (name: string, { configFile, credentialsFile }: AwsSharedFiles) =>
  configFile[name] ?? credentialsFile[name];

/** The keys that stand in a profile itself, in either file. */
export const getKeysOfProfile = (name: string, { configFile, credentialsFile }: AwsSharedFiles) => {
  const {
    aws_access_key_id: accessKeyId,
    aws_secret_access_key: secretAccessKey,
    aws_session_token: sessionToken,
  } = { ...configFile[name], ...credentialsFile[name] };

  return accessKeyId && secretAccessKey
    ? { accessKeyId, secretAccessKey, ...(sessionToken && { sessionToken }) }
    : undefined;
};

/**
 * A profile and those that it takes its credentials from, each once. One with keys gives these and asks no other, also
 * when it has a role: a role may name its own profile as the source.
 */
export const getSourceChain = (name: string, files: AwsSharedFiles): readonly string[] => {
  const chain = [name];

  for (
    let next = findProfile(name, files)?.source_profile;
    next && !chain.includes(next);
    next = getKeysOfProfile(next, files) ? undefined : findProfile(next, files)?.source_profile
  ) {
    chain.push(next);
  }

  return chain;
};

const isProfileWith =
  (isSuch: (settings: AwsSettings) => boolean) =>
  (name: string, files: AwsSharedFiles): boolean =>
    getSourceChain(name, files).some((each) => isSuch(findProfile(each, files) ?? {}));

const signsIn = (settings: AwsSettings) => Boolean(settings.sso_session || settings.sso_account_id);

/** Whether someone has to sign in with AWS IAM Identity Center for a profile's credentials. */
export const isSSOProfile = isProfileWith(signsIn);

const assumesRole = (settings: AwsSettings) =>
  Boolean(settings.role_arn && settings.source_profile);

/** Whether a profile gets its credentials by assuming a role with those of another. */
export const isAssumeRoleProfile = isProfileWith(assumesRole);

/** The device whose code it takes to assume the role of a profile. */
export const getAssumeRoleMfaSerial = (
  name: string,
  { configFile }: AwsSharedFiles,
): string | undefined => {
  const settings = configFile[name];

  return (settings && assumesRole(settings) && settings.mfa_serial) || undefined;
};
