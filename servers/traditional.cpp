#include "servers/traditional.h"

#include "data/base/build.h"

#include <boost/algorithm/string/replace.hpp>
#include <opencc/SimpleConverter.hpp>

namespace server {

namespace {

/// Replacements that follow the conversion of single letters, in this order: corrections of its mistakes, then words that differ in Taiwan.
constexpr std::pair<std::string_view, std::string_view> corrections[] { { "回覆", "回復" }, { "鍾", "鐘" }, { "海里", "海裡" },
    { "潮后", "潮後" }, { "花後", "花后" }, { "我乾的", "我幹的" }, { "蕁麻乾的", "蕁麻幹的" }, { "穫得", "獲得" }, { "布陣", "佈陣" },
    { "託賓", "托賓" }, { "迴到", "回到" }, { "在喂。", "在餵。" }, { "賬", "帳" }, { "揹包", "背包" }, { "籤", "簽" }, { "周簽", "週簽" },
    { "剋", "克" }, { "熔鍊", "熔煉" }, { "點贊", "點讚" }, { "獲贊", "獲讚" }, { "系在一起", "繫在一起" }, { "相系", "相繫" },
    { "會松的", "會鬆的" }, { "同一只", "同一隻" }, { "#只", "#隻" }, { "愈傷", "癒傷" }, { "自愈", "自癒" }, { "衝上岸", "沖上岸" },
    { "“", "「" }, { "”", "」" },

    { "服務器", "伺服器" }, { "網絡", "網路" }, { "登錄", "登入" }, { "設置", "設定" }, { "數據", "資料" }, { "空信息", "空訊息" },
    { "信息", "資訊" }, { "信號", "訊號" }, { "界面", "介面" }, { "設備", "裝置" }, { "概率", "機率" }, { "幾率", "機率" },
    { "程序", "程式" }, { "字符", "字元" }, { "激活", "啟用" }, { "加載", "載入" }, { "鏈接", "連結" }, { "連接", "連線" },
    { "緩存", "快取" }, { "磁盤", "磁碟" }, { "文件", "檔案" }, { "聯繫", "聯絡" }, { "創建", "建立" }, { "搜索", "搜尋" },
    { "添加", "新增" }, { "充值", "儲值" }, { "屏幕", "螢幕" }, { "視頻", "影片" }, { "默認", "預設" }, { "芯片", "晶片" },
    { "社區", "社群" }, { "郵箱", "信箱" }, { "短信", "簡訊" }, { "用戶", "使用者" }, { "菜單", "選單" }, { "鼠標", "滑鼠" },
    { "退出登入", "登出" }, { "首充", "首儲" } };

const bool registered = [] {
    tables::traditional = Traditional;
    return true;
}();

}

std::string Traditional(const std::string& simplified)
{
    if (std::ranges::all_of(simplified, [](char c) { return static_cast<unsigned char>(c) < 0x80; }))
        return simplified;
    static const opencc::SimpleConverter letters("s2tw.json");
    std::string text = letters.Convert(simplified);
    for (const auto& [wrong, right] : corrections)
        boost::replace_all(text, wrong, right);
    return text;
}

}
