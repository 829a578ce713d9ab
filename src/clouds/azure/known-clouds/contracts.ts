/** One of the clouds that Azure consists of. Each has accounts and clusters of its own. */
export type AzureCloud = {
  readonly id: "public" | "us-government" | "china" | "custom";
  /** Where users sign in: "https://login.example" */
  readonly authorityHost: string;
  /** The API that knows all that users have there. */
  readonly managementEndpoint: string;
  /** What a token has to be for, so that this API takes it. */
  readonly managementScope: string;
  /** By what name the command-line tool of Azure knows it. */
  readonly commandLineName: string;
};

export const getAzureCloud = (
  id: AzureCloud["id"],
  authorityHost: string,
  managementEndpoint: string,
  commandLineName = "AzureCloud",
): AzureCloud => ({
  id,
  authorityHost,
  managementEndpoint,
  managementScope: `${managementEndpoint}/.default`,
  commandLineName,
});

export const azurePublicCloud = getAzureCloud(
  "public",
  "https://login.microsoftonline.com",
  "https://management.azure.com",
);

export const azureUsGovernmentCloud = getAzureCloud(
  "us-government",
  "https://login.microsoftonline.us",
  "https://management.usgovcloudapi.net",
  "AzureUSGovernment",
);

export const azureChinaCloud = getAzureCloud(
  "china",
  "https://login.chinacloudapi.cn",
  "https://management.chinacloudapi.cn",
  "AzureChinaCloud",
);

const cloudsByHost: Readonly<Record<string, AzureCloud>> = {
  "login.microsoftonline.com": azurePublicCloud,
  "login.windows.net": azurePublicCloud,
  "login.microsoft.com": azurePublicCloud,
  "sts.windows.net": azurePublicCloud,
  "login.microsoftonline.us": azureUsGovernmentCloud,
  "login.usgovcloudapi.net": azureUsGovernmentCloud,
  "login.chinacloudapi.cn": azureChinaCloud,
  "login.partner.microsoftonline.cn": azureChinaCloud,
};

const extractHost = (text: string) =>
  text
    .trim()
    .replace(/^[a-z][a-z\d+.-]*:\/\//i, "")
    .replace(/[/?#].*$/s, "")
    .toLowerCase();

/** Whether users can sign in at an address that somebody has typed. */
export const isUsableAzureAuthorityHost = (text: string): boolean => {
  const [, scheme = "https"] = /^([a-z][a-z\d+.-]*):\/\//i.exec(text.trim()) ?? [];

  return scheme.toLowerCase() === "https" && extractHost(text) !== "";
};

/** The cloud whose users sign in there. The public one where nothing is given. */
export const getAzureCloudForAuthorityHost = (text = ""): AzureCloud => {
  const host = extractHost(text);

  if (!host) {
    return azurePublicCloud;
  }

  return Object.hasOwn(cloudsByHost, host)
    ? (cloudsByHost[host] as AzureCloud)
    : getAzureCloud("custom", `https://${host}`, azurePublicCloud.managementEndpoint);
};
