#pragma once

#include "game/adventure/records/adv_base_vo.h"

namespace game {

struct ITestConfigDataVO;

/// A setting of the adventure, bound to `Configs` by its id.
class ConfigDataVO : public Adv::BaseVO {
public:
    std::string value;

    /// See `test_builders.h`.
    static ITestConfigDataVO ID(std::string id);
    std::string ToString() const override;
    static constexpr auto Fields();
};

/// A text by its key; see `AdvModel::labelValues`.
class LabelVO : public Adv::BaseVO {
public:
    std::string translation;

    void ResolveData() override;
    std::string ToString() const override;
    static constexpr auto Fields();
};

class ScreenDataVO : public Adv::BaseVO {
public:
    std::string media;
    List<std::string> mediaList;

    void ResolveData() override;
    std::string ToString() const override;
    static constexpr auto Fields();
};

}  // namespace game
