import { expect, it } from "vitest";
import { getAzureCloudForAuthorityHost, isUsableAzureAuthorityHost } from "./contracts.ts";

it.each([
  [undefined, "public", "https://login.microsoftonline.com", "https://management.azure.com"],
  ["  ", "public", "https://login.microsoftonline.com", "https://management.azure.com"],
  ["HTTPS://LOGIN.Windows.net/common?a=b", "public", "https://login.microsoftonline.com", ""],
  ["login.microsoftonline.us", "us-government", "", "https://management.usgovcloudapi.net"],
  ["http://Login.Example/x", "custom", "https://login.example", "https://management.azure.com"],
])("finds the cloud whose users sign in at %j", (text, id, authorityHost, managementEndpoint) => {
  const cloud = getAzureCloudForAuthorityHost(text);

  expect(cloud.id).toBe(id);
  expect(cloud.authorityHost).toContain(authorityHost);
  expect(cloud.managementEndpoint).toContain(managementEndpoint);
});

it.each([
  ["login.example", true],
  ["HTTPS://login.example/some/path", true],
  ["http://login.example", false],
  ["https://", false],
  ["", false],
])("says whether users can sign in at %j", (text, isUsable) => {
  expect(isUsableAzureAuthorityHost(text)).toBe(isUsable);
});
