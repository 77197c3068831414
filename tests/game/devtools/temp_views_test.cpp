/*
 * Tests two provisional views on small object trees built by hand, with the views' fields set
 * directly instead of by a scene. Each test wires its view, lets one frame run so that the view
 * can start, and then changes the objects or calls the view.
 */
#include "game/devtools/scaffolding/temp_views.h"

#include "tests/game/devtools/devtools_support.h"

using namespace engine;
using namespace game;

namespace {

TEST_F(DevtoolsTest, FriendsAreInvitedOnceEnoughAreChosen) {
    Object& grid = Object::New("friends", &root);
    std::vector<Object*> marks;
    // Each friend gets a check mark of its own; only the marks are remembered, since their active
    // state is what counts as chosen.
    for (int i = 0; i < 4; ++i) marks.push_back(&Object::New("ChkMark", &Object::New("friend", &grid)));
    auto& invite = Make("invite").object().Add<Button>();
    auto& left = Make<Label>("left");
    With<Temp_SocialFriend>(Object::New("screen", &root), [&](Temp_SocialFriend& view) {
        view.friendGrid = &grid;
        view.numOfInvitesNec = 3;
        view.inviteButton = &invite.object();
        view.numOfInvitesLeft = &left;
    });
    app.Step();
    EXPECT_EQ(left.Text(), "3") << "all marks are hidden at first";
    // Marks stay on from one round to the next. With 3 needed, 2 chosen leave 1, while 3 and 4
    // both leave 0: the number never falls below zero, and the button works from 3 on.
    for (const auto& [chosen, missing] : {std::pair(2, "1"), {3, "0"}, {4, "0"}}) {
        for (int i = 0; i < chosen; ++i) marks[size_t(i)]->SetActive(true);
        app.Step();
        EXPECT_EQ(left.Text(), missing);
        EXPECT_EQ(invite.IsEnabled(), chosen >= 3);
    }
}

TEST_F(DevtoolsTest, AMenuWithoutATweenOutIsHiddenAtOnce) {
    Object& menu = Make("menu").object();
    menu.Add<TweenAlpha>();
    auto& view = With<Temp_MenuNavigate>(Object::New("screen", &root), [&](auto& it) { it.tweenParent = &menu; });
    app.Step();
    view.MenuIn();
    EXPECT_TRUE(menu.IsActive() && menu.Get<TweenAlpha>()->IsEnabled());
    view.MenuOut();
    EXPECT_FALSE(menu.IsActive());
    menu.Add<TweenScale>();
    // With a scale tween in the view's list, MenuOut no longer switches the menu off by itself, so
    // it is still active right after the call.
    view.tweens.emplace_back(menu.Get<TweenScale>());
    view.MenuIn();
    view.MenuOut();
    EXPECT_TRUE(menu.IsActive()) << "the scene decides what comes behind its tween";
}

}  // namespace
