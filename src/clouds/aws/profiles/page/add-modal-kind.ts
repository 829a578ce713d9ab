import { getModalKind } from "#ui/components/modal-stack/contracts.ts";

/** The dialog that adds a profile, step by step. */
export const addAwsProfileModalKind = getModalKind<[uiOrigin: string]>()("add-aws-profile");

/** Names the screen that has opened the dialog. */
export type OfScreen = { readonly uiOrigin: string };
