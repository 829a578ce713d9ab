export { awsEksNavigatorItemKind, awsProfileNavigatorItemKind } from "#clouds/aws/contracts.ts";
