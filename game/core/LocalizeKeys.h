/*
 * Lists the names of the texts once, as two macros that apply a given macro to each name.
 * Localize.h passes in one that declares a static field, and Localize.cpp passes in one that pairs
 * the name with the field's address for lookup, so one entry here creates both. A name must be a
 * valid C++ identifier and may appear once across the two lists, since a repeated one would
 * declare the same field again. The order doesn't matter for lookups, which go by name. A new text
 * is empty until load reads a line for it, unless defaultsSet gives it a value.
 */
#pragma once

// All texts of the game; some fields hold a row of texts. The field's name is the key in the locale files.
// clang-format off
#define LOCALIZE_TEXTS(TEXT)                                                                                           \
    TEXT(mode_lock) TEXT(no) TEXT(yes) TEXT(ok) TEXT(dialog_cancel) TEXT(ui_can_not_be_set) TEXT(ui_noUpAmmo)          \
    TEXT(ui_busy) TEXT(onl_unknown_map) TEXT(onl_players_online) TEXT(daily_tip) TEXT(ui_witeRestart)                  \
    TEXT(is_one_day) TEXT(is_one_week) TEXT(is_one_mounth) TEXT(is_two_weeks) TEXT(is_unlimit) TEXT(no_money)          \
    TEXT(is_reload) TEXT(is_time_left) TEXT(is_days_left) TEXT(is_hours_left) TEXT(is_max)                             \
    TEXT(is_min_level_to_buy) TEXT(is_ammo_info) TEXT(is_initial_ammo) TEXT(ui_max_lvl) TEXT(vip_info)                 \
    TEXT(player_level) TEXT(xp_next) TEXT(is_no_item) TEXT(items) TEXT(itema) TEXT(item) TEXT(ui_noAD)                 \
    TEXT(ui_countHeroIoen) TEXT(ui_nameError) TEXT(timer_specifications) TEXT(cooldown_specifications)                 \
    TEXT(not_merge) TEXT(ui_select_card) TEXT(ui_merge) TEXT(ui_Upgrade) TEXT(ui_lvl) TEXT(ui_info_Health)             \
    TEXT(ui_info_notWeapon) TEXT(ui_info_Damage) TEXT(ui_info_DamageMeele) TEXT(sec) TEXT(BCS_end_round)               \
    TEXT(BCS_endGame_timeout) TEXT(BCS_endGame_ban) TEXT(BCS_endGame_noSuvivours) TEXT(BCS_endGame_gameOver)           \
    TEXT(BCS_endGame_lostConnection) TEXT(BCS_endGame_tryAgain) TEXT(BCS_ban_from_server)                              \
    TEXT(BCS_disable_miscrophone) TEXT(BCS_to_speak_press) TEXT(BCS_enable_microphone) TEXT(BCS_then_press_allow)      \
    TEXT(BCS_get_VIP_to_speak) TEXT(BCS_exp) TEXT(BCS_choose_team) TEXT(score) TEXT(BCS_enter) TEXT(ui_loading)        \
    TEXT(BCS_speak_then_release) TEXT(BCS_speaker_disabled) TEXT(howto_play) TEXT(howto_walk)                          \
    TEXT(howto_placeCube1) TEXT(howto_removeCube1) TEXT(howto_inventory) TEXT(howto_savemap) TEXT(howto_chat)          \
    TEXT(howto_fullscreen) TEXT(howto_options) TEXT(params_health) TEXT(params_armor) TEXT(param_speed)                \
    TEXT(param_defend) TEXT(player_joined) TEXT(server_error) TEXT(ban_cheater) TEXT(ui_witeNextMap)                   \
    TEXT(opt_empty_screen) TEXT(connect_failed) TEXT(create_room_failed) TEXT(ps_press_for_respawn)                    \
    TEXT(ps_touch_for_respawn) TEXT(ps_you_dead_try_again) TEXT(ps_survival_dead) TEXT(ps_survival_if_VIP)             \
    TEXT(ps_use_vita_water) TEXT(ps_press_for_use_vita_water) TEXT(ps_before_respawn_secs)                             \
    TEXT(ps_health_and_armor_restored) TEXT(ss_loading) TEXT(social_tell_friends) TEXT(social_menu)                    \
    TEXT(social_invite_friends) TEXT(social_group) TEXT(social_invite_num_friends) TEXT(social_tell_about_game)        \
    TEXT(social_install_game) TEXT(trig_mission_exit) TEXT(plazm_grenade_gun) TEXT(seconds) TEXT(secondu)              \
    TEXT(secondy) TEXT(minutes) TEXT(minutu) TEXT(minuty) TEXT(monsters) TEXT(monstra) TEXT(monstru)                   \
    TEXT(viral_title) TEXT(player_exit) TEXT(need_bullets_nothing) TEXT(need) TEXT(to_drive_press)                     \
    TEXT(no_place_to_drive) TEXT(press_to_end_drive) TEXT(social_folow_fanpage) TEXT(you_killed)                       \
    TEXT(you_was_killed_by) TEXT(killed) TEXT(to_next_round_last) TEXT(shooter_end_battle) TEXT(dead_by_nature)        \
    TEXT(dead_himself) TEXT(dead_by_zombie) TEXT(survived) TEXT(he_saved) TEXT(you_saved) TEXT(he_saved_you)           \
    TEXT(headshot) TEXT(offer_title) TEXT(sale_title) TEXT(offer_open_shop) TEXT(offer_open_bank)                      \
    TEXT(you_have_flag) TEXT(your_flag_captured) TEXT(flag_has_been_captured) TEXT(takes_flag) TEXT(dropped_flag)      \
    TEXT(flag_at_home) TEXT(flag_dropped) TEXT(bomb_plant) TEXT(bomb_hold_fire) TEXT(bomb_cover) TEXT(bomb_pick_up)    \
    TEXT(it_is_a_tie)               \
    TEXT(bomb_guard) TEXT(bomb_disarm) TEXT(bomb_defend) TEXT(bomb_next_round)                          \
    TEXT(escape_arm) TEXT(escape_wait) TEXT(escape_run) TEXT(escape_hunt) TEXT(escape_safe)          \
    TEXT(flag) TEXT(cant_take_flag_no_players) TEXT(you_returned_flag) TEXT(your_team_is) TEXT(frags_killed)           \
    TEXT(zombies_killed) TEXT(mission_done) TEXT(need_level) TEXT(no_weapon_upgrade) TEXT(playerLevel)                 \
    TEXT(needParamsToBuy1) TEXT(needParamsToBuyLevel) TEXT(Unlock) TEXT(Upgrade) TEXT(UpgradeTrue)                     \
    TEXT(bcs_respawn_in) TEXT(ms_lock) TEXT(ms_unlock) TEXT(nick_taken) TEXT(BCS_press_pickup)                         \
    TEXT(BCS_touch_pickup) TEXT(BCS_press_disarm) TEXT(BCS_touch_disarm) TEXT(ui_locked) TEXT(pack)                    \
    TEXT(bombPlanted) TEXT(bombDisarmed) TEXT(BCS_blue_win) TEXT(BCS_red_win) TEXT(disarm_msg) TEXT(plant_msg)         \
    TEXT(social_rate) TEXT(findClan) TEXT(createForX) TEXT(clan_url_default) TEXT(clan_fail_new) TEXT(ys_delete)       \
    TEXT(ui_inputnametag) TEXT(ui_tagbusy) TEXT(clan_war_wait) TEXT(clan_war_stranger) TEXT(clan_war_full)             \
    TEXT(ui_orderyes) TEXT(ui_orderlimit)                                                                              \
    TEXT(ui_ihaveclan) TEXT(ui_opencasepaid) TEXT(domination_wait) TEXT(domination_done) TEXT(ui_loading_bundles)      \
    TEXT(update_app) TEXT(restart_app) TEXT(lagger) TEXT(ui_gametypeservers) TEXT(ui_gametypeplayers)                  \
    TEXT(ui_chooseserverbutton) TEXT(ui_loading_profile) TEXT(ui_loading_data) TEXT(ui_buy_for)                        \
    TEXT(connection_error) TEXT(theyfoundyou) TEXT(hatch_is_open) TEXT(player_escaped) TEXT(theyeatyou)                \
    TEXT(ieatyou) TEXT(ui_tutorialJump) TEXT(ui_tutorialOpenDoor) TEXT(ui_tutorialHide) TEXT(ui_tutorialHeart)         \
    TEXT(ui_tutorialZombie) TEXT(ui_tutorialEnd) TEXT(ui_tutorialExitHide) TEXT(ui_tutorialTakeWeapon)                 \
    TEXT(ui_tutorialShoot) TEXT(server_silent) TEXT(server_stranger) TEXT(file_failed) TEXT(settings_lost)              \
    TEXT(ui_climbOut) TEXT(ui_waitForOthers) TEXT(ui_beforeInfection) TEXT(ui_hero) TEXT(ui_backIn) TEXT(ui_turnsIn)   \
    TEXT(trial_purchase) TEXT(trial_advert) TEXT(payment_refused)

// These names become TextRow fields, and a locale line such as RankName[3];text fills one entry of
// the row. Moving a name here from the first list changes its field from std::string to TextRow,
// so the code that uses the field must change with it. Inside Localize, MissionType means this row
// and hides the enum of GameType.h. Each line of a list but the last must end in a backslash with
// nothing behind it. A // comment between entries would swallow the names after it, because lines
// are joined before comments are removed.
#define LOCALIZE_ROWS(ROW)                                                                                             \
    ROW(BonusTypeStr) ROW(MissionType) ROW(TaskType) ROW(ItemsTypes) ROW(ClothesType) ROW(monsterName)                 \
    ROW(card_restriction) ROW(cards_name) ROW(cards_description) ROW(card_specifications) ROW(not_insert)              \
    ROW(ui_ChestName) ROW(ui_ChestInfo) ROW(ui_DecksInfo) ROW(gameItemsNames) ROW(gameItemsDesc) ROW(specItemsName)    \
    ROW(specItemsDesc) ROW(RankName) ROW(advices) ROW(gameTypeStr) ROW(buildinMapName) ROW(teamName) ROW(graphStrs)    \
    ROW(weaponNames) ROW(weaponSkinNames) ROW(clothesName) ROW(characterName) ROW(characterDescription)                \
    ROW(skinName) ROW(lookName) ROW(bulletsNames) ROW(strTutor) ROW(miniStrTutor) ROW(mission_name) ROW(task_name)                   \
    ROW(winner_place) ROW(flag_color_name) ROW(bonusName) ROW(weapon_upgrade_name) ROW(DailyTask)                      \
    ROW(winnerTeamText) ROW(roundEvent)
// clang-format on
