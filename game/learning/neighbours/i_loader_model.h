#pragma once

namespace game {

/// The start of the application.
class ILoaderModel {
public:
    virtual ~ILoaderModel() = default;
    virtual void HandleFacebookDeepLink() = 0;
};

}  // namespace game
