import { getInjectionTokenComponent } from "#core/container/components/injection-token-component.tsx";
import type { TShirtSize } from "#ui/elements/scale.ts";

export type UserAvatarProps = {
  readonly username: string;
  readonly onClick?: () => void;
  readonly $size?: TShirtSize;
};

/** The picture of a platform's user, or what is short for their name. */
export const UserAvatar = getInjectionTokenComponent<UserAvatarProps>({ id: "user-avatar" });
