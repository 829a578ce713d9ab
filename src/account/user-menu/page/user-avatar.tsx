/*
 * Provides the avatar that others show through a token. The image is fetched per username, shared
 * by those who show the same user, and fetched again at an interval. While there is no image, the
 * avatar gets only a name and a colour derived from it.
 */
import { observer } from "mobx-react";
import { getUserAvatarInjectionToken } from "#account/platform/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { Avatar } from "#ui/components/indicators/avatar.tsx";
import { UserAvatar, type UserAvatarProps } from "../contracts.ts";

/**
 * 10 * 60_000 is 600,000 milliseconds, or ten minutes.
 */
export const userAvatarUpdateIntervalInjectable = make(
  "user-avatar-update-interval",
  () => 10 * 60_000,
);

/** The image of a user as Base64, empty when there is none. All who show it share it. */
export const getUserAvatarInjectable = getInjectable({
  id: "get-user-avatar",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, username) => {
    const time = di.inject(
      computedIntervalInjectionToken,
      di.inject(userAvatarUpdateIntervalInjectable),
    );
    const getAvatar = di.inject(getUserAvatarInjectionToken);

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        // Read only to be tracked: each tick makes the image be fetched again. It has to come
        // before the first await, since MobX doesn't track what is read after one.
        time.get();

        if (!username) {
          return "";
        }

        // A failed request looks the same as a user without an image, so nothing is thrown while
        // rendering.
        return unwrapResultOr(await getAvatar({ username }), "");
      },
    });
  },
});

const UserImage = observer(({ username, onClick, $size = "5xl" }: UserAvatarProps) => {
  const image = useInject(getUserAvatarInjectable, username).value.get();

  // An empty image leaves out the source altogether, rather than passing a data address with
  // nothing in it.
  return (
    <Avatar
      variant="circle"
      title={username}
      colorHash={username}
      $size={$size}
      {...(onClick && { $onClick: onClick })}
      {...(image && { src: `data:image/jpeg;base64,${image}` })}
    />
  );
});

export const userAvatarInjectable = getInjectable({
  id: "user-avatar",
  injectionToken: UserAvatar,
  instantiate: () => UserImage,
});
