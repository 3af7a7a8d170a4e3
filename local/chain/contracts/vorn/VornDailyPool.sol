// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Turns what the back end has booked, in dollars, into VORN from its reserve. Anybody may set its terms, as a test does.
contract VornDailyPool {
    struct Snapshot {
        uint256 version;
        bool migrationOpen;
        uint256 feeMode;
        uint256 feeVersion;
        uint256 feeWei;
        address feeRecipient;
        uint256 balanceUWad;
        uint256 sourceAvailableUWad;
        uint256 priceUWad;
        uint256 reserveVORN;
        uint256 withdrawableVORN;
        bool needsAdvance;
    }

    /// A redemption takes from this many of the days that were booked, counted from the owner's cursor.
    uint256 public constant WINDOW = 100;

    Token public vornToken;
    uint256 public version;
    bool public migrationOpen;
    /// Dollars for one whole VORN, with 18 decimals.
    uint256 public priceUWad;
    /// 1: the same fee for all. 2: the fee for each dollar, rounded up.
    uint256 public feeMode;
    uint256 public feeVersion;
    uint256 public feeWei;
    address payable public feeRecipient;
    /// VORN that was redeemed and still lies here for its owners.
    uint256 public owed;

    mapping(address => uint256[]) private booked;
    mapping(address => uint256) public cursorOf;
    mapping(address => uint256) public withdrawableOf;

    event Booked(address indexed owner, uint256 amountUWad);
    event Redeemed(address indexed owner, uint256 amountUWad, uint256 vornAmount, uint256 feeWei);
    event WithdrawnToWallet(address indexed owner, uint256 vornAmount);

    constructor(Token vornToken_, uint256 version_, uint256 priceUWad_, uint256 feeWei_, address payable feeRecipient_) {
        vornToken = vornToken_;
        version = version_;
        priceUWad = priceUWad_;
        feeMode = 1;
        feeVersion = 1;
        feeWei = feeWei_;
        feeRecipient = feeRecipient_;
    }

    function setPrice(uint256 priceUWad_) external {
        priceUWad = priceUWad_;
    }

    function setMigrationOpen(bool isOpen) external {
        migrationOpen = isOpen;
    }

    function setFee(uint256 mode, uint256 feeWei_) external {
        feeMode = mode;
        feeWei = feeWei_;
        feeVersion++;
    }

    /// Takes out what is in nobody's name.
    function drain(address to) external {
        require(vornToken.transfer(to, reserve()), "VornDailyPool: not delivered");
    }

    /// An entry for each day, so that the window counts days.
    function book(address owner, uint256[] calldata amountsUWad) external {
        for (uint256 i = 0; i < amountsUWad.length; i++) {
            booked[owner].push(amountsUWad[i]);
            emit Booked(owner, amountsUWad[i]);
        }
    }

    /// Keeps the VORN for its owner, who takes it to the wallet with `withdrawToWallet`.
    function redeem(uint256 amountUWad, uint256 vornAmount, uint256 maxSteps, uint256 feeVersion_) external payable {
        require(version >= 5, "VornDailyPool: unknown to this version");
        take(amountUWad, vornAmount, maxSteps, feeVersion_);
        withdrawableOf[msg.sender] += vornAmount;
        owed += vornAmount;
    }

    /// The way of the older versions: the VORN goes straight to the wallet.
    function withdraw(uint256 amountUWad, uint256 vornAmount, uint256 maxSteps, uint256 feeVersion_) external payable {
        require(version < 5, "VornDailyPool: unknown to this version");
        take(amountUWad, vornAmount, maxSteps, feeVersion_);
        require(vornToken.transfer(msg.sender, vornAmount), "VornDailyPool: not delivered");
    }

    function withdrawToWallet(uint256 vornAmount) external {
        require(version >= 5, "VornDailyPool: unknown to this version");
        require(vornAmount > 0 && vornAmount <= withdrawableOf[msg.sender], "VornDailyPool: more than there is");
        withdrawableOf[msg.sender] -= vornAmount;
        owed -= vornAmount;
        require(vornToken.transfer(msg.sender, vornAmount), "VornDailyPool: not delivered");
        emit WithdrawnToWallet(msg.sender, vornAmount);
    }

    function advanceWithdrawalCursor(address owner, uint256 maxSteps) external {
        uint256[] storage days_ = booked[owner];
        uint256 start = cursorOf[owner];
        uint256 cursor = start;
        while (cursor < days_.length && cursor - start < maxSteps && days_[cursor] == 0) cursor++;
        require(cursor > start, "VornDailyPool: nothing to advance");
        cursorOf[owner] = cursor;
    }

    function feeFor(uint256 amountUWad) public view returns (uint256) {
        return feeMode == 2 ? (feeWei * amountUWad + 1e18 - 1) / 1e18 : feeWei;
    }

    /// All that a redemption is made from, as of one block.
    function snapshotOf(address owner, uint256 amountUWad) external view returns (Snapshot memory) {
        uint256[] storage days_ = booked[owner];
        uint256 cursor = cursorOf[owner];
        uint256 inWindow = 0;
        uint256 total = 0;
        for (uint256 i = cursor; i < days_.length; i++) {
            total += days_[i];
            if (i < cursor + WINDOW) inWindow += days_[i];
        }
        return Snapshot({
            version: version,
            migrationOpen: migrationOpen,
            feeMode: feeMode,
            feeVersion: feeVersion,
            feeWei: feeFor(amountUWad),
            feeRecipient: feeRecipient,
            balanceUWad: total,
            sourceAvailableUWad: inWindow,
            priceUWad: priceUWad,
            reserveVORN: reserve(),
            withdrawableVORN: withdrawableOf[owner],
            needsAdvance: inWindow < total && days_[cursor] == 0
        });
    }

    function reserve() private view returns (uint256) {
        return vornToken.balanceOf(address(this)) - owed;
    }

    function take(uint256 amountUWad, uint256 vornAmount, uint256 maxSteps, uint256 feeVersion_) private {
        require(!migrationOpen, "VornDailyPool: migration is open");
        require(feeVersion_ == feeVersion && msg.value == feeFor(amountUWad), "VornDailyPool: the fee has changed");
        require(vornAmount > 0 && vornAmount == (amountUWad * 1e18) / priceUWad, "VornDailyPool: the price has changed");
        require(vornAmount <= reserve(), "VornDailyPool: the reserve is too small");
        uint256[] storage days_ = booked[msg.sender];
        uint256 left = amountUWad;
        uint256 end = cursorOf[msg.sender] + (maxSteps < WINDOW ? maxSteps : WINDOW);
        for (uint256 i = cursorOf[msg.sender]; i < days_.length && i < end && left > 0; i++) {
            uint256 part = days_[i] < left ? days_[i] : left;
            days_[i] -= part;
            left -= part;
        }
        require(left == 0, "VornDailyPool: more than the source window lets go");
        feeRecipient.transfer(msg.value);
        emit Redeemed(msg.sender, amountUWad, vornAmount, msg.value);
    }
}
